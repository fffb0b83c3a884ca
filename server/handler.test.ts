import { createServer, request, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { Trial } from './control.ts';
import { handle } from './handler.ts';

let server: Server;
beforeAll(async () => {
  server = createServer(async (request, response) => {
    if (!(await handle(request, response))) response.writeHead(418).end();
  });
  await new Promise<void>((resolve) => server.listen(0, resolve));
});
afterAll(() => server.closeAllConnections());

/** Gives the status of the answer. `fetch` would refuse to send such headers. */
const ask = (method: string, path: string, headers: Record<string, string> = {}) =>
  new Promise<number | undefined>((resolve, reject) => {
    const { port } = server.address() as AddressInfo;
    const sent = request({ port, method, path, headers }, (answer) => resolve(answer.resume().statusCode));
    sent.on('error', reject).end();
  });

it.each([
  ['http://site.example', 403],
  ['http://localhost.site.example', 403],
  ['null', 403],
  ['http://localhost:3000', 200],
  ['https://phone.example:5173', 200],
])('answers pages of %s with %i', async (origin, status) => {
  const headers = { host: 'phone.example:5173', origin };
  expect(await ask('GET', '/nsfw_words', headers)).toBe(status);
  expect(await ask('POST', '/__control/reset', headers)).toBe(status);
});

const form = 'multipart/form-data; boundary=';
it.each([
  ['host', 'two words'],
  ['host', 'site.example/?'],
  ['host', 'site.example:99999'],
  ['x-forwarded-proto', 'javascript'],
  ['content-type', form],
  ['content-type', form + 'x'.repeat(300)],
])('refuses the odd header %s: %s', async (name, value) => {
  expect(await ask('POST', '/upload', { [name]: value })).toBe(400);
});

it('keeps answers back until a test lets them go', async () => {
  const headers = { cookie: 'trial=held answers' };
  const control = `http://localhost:${(server.address() as AddressInfo).port}/__control`;
  const tell = (call: string) =>
    fetch(`${control}/${call}`, { method: 'POST', headers, body: JSON.stringify({ path: '/nsfw_words', free: 1 }) });
  const asked = async () => (await fetch(`${control}/requests`, { headers })).json();
  await tell('hold');
  expect(await ask('GET', '/nsfw_words', headers)).toBe(200);
  let isAnswered = false;
  const held = ask('GET', '/nsfw_words', headers).then(() => {
    isAnswered = true;
  });
  await vi.waitFor(async () => expect(await asked()).toHaveLength(2));
  expect(isAnswered).toBe(false);
  await tell('release');
  await held;
  expect(await ask('GET', '/nsfw_words', headers)).toBe(200);
});

it('remembers the last thousand requests, without long bodies', () => {
  const trial = new Trial();
  const request = { method: 'POST', path: '/render', query: {}, headers: {} };
  for (let at = 1; at <= 1001; at++)
    trial.log({ ...request, at, body: { prompt: 'x'.repeat(at === 1001 ? 1e6 : 10) } });
  expect([trial.requests.length, trial.requests[0]?.at]).toEqual([1000, 2]);
  expect(trial.requests[0]?.body).toEqual({ prompt: 'xxxxxxxxxx' });
  expect(JSON.stringify(trial.requests.at(-1)).length).toBeLessThan(1000);
});
