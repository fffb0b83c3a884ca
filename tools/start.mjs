// Builds the app and starts it with its local backend. PORT chooses the port.
import process from 'node:process';
import { installPackages } from './install.mjs';

const port = Number(process.env.PORT ?? 5173);
installPackages({ onlyToStart: true });
const { build, preview } = await import('vite');
await build({ logLevel: 'warn' });
try {
  await preview({ preview: { port, strictPort: true, host: process.env.HOST } });
  console.log(`\nVexa AI runs at http://localhost:${port}\n`);
} catch (error) {
  if (!/already in use/i.test(String(error))) throw error;
  console.error(`Port ${port} is taken. Choose another one: PORT=${port + 1} npm start`);
  process.exit(1);
}
