import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import process from 'node:process';

/** One folder for all that the studio keeps: many tests use the same photos, and finding people in them takes longest. */
export default function keepTogether(): () => void {
  const data = mkdtempSync(join(tmpdir(), 'studio-'));
  process.env.BACKEND_DATA = data;
  return () => rmSync(data, { recursive: true, force: true });
}
