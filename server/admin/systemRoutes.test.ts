import { mkdtempSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { isPostgres } from '../database/openDatabase';
import { onBothDatabases, type TestServer } from '../testServer';
import { hireOperators } from './testOperators';

const folder = mkdtempSync(join(tmpdir(), 'kestrova-'));
afterAll(() => rmSync(folder, { recursive: true }));

async function withOwner(server: TestServer) {
  const { call } = (await hireOperators(server)).owner;
  return {
    read: async () => (await call('GET', '/system')).body,
    run: (path: string, body = {}) => call('POST', `/system${path}`, body),
    audit: async () => (await call('GET', '/audit')).body.items,
  };
}

onBothDatabases((startServer) => {
  test('the owner signs everybody else out, with a reason', async () => {
    const server = await startServer();
    const { run, read, audit } = await withOwner(server);
    const pia = await server.signUp('Pia');
    expect((await run('/sessions/revoke-all', { reason: ' ' })).status).toBe(400);
    expect((await read()).sessions).toEqual({ active: 4, users: 4 });
    expect((await run('/sessions/revoke-all', { reason: 'A stolen key' })).body).toEqual({ revoked: 3 });
    expect((await server.call('GET', '/api/me', undefined, pia.token)).status).toBe(401);
    expect((await read()).sessions).toEqual({ active: 1, users: 1 });
    expect((await audit())[0]).toMatchObject({
      action: 'system.revoke-all',
      reason: 'A stolen key',
      after: { revoked: 3 },
    });
  });

  test('the state of the machine has a size, tables and today’s mail', async () => {
    const server = await startServer();
    const { read, run } = await withOwner(server);
    const status = await read();
    expect(status.db.sizeBytes).toBeGreaterThan(10_000);
    expect(status.db.tables).toContainEqual({ name: 'accounts', rows: 3 });
    expect(status.mail.today).toEqual({ sent: 0, failed: 0, queued: 0, dropped: 0 });
    expect((await run('/sweep')).body).toMatchObject({ sessions: 0, events: 0, anonymized: 0 });
  });

  test('a copy of the file is made on request, and only its owner may read it', async () => {
    const server = await startServer();
    if (isPostgres(server.services.settings.database)) {
      const { run } = await withOwner(server);
      expect((await run('/backup')).status).toBe(409);
      return;
    }
    const { read, run } = await withOwner(await startServer({ database: join(folder, 'kestrova.db') }));
    expect((await read()).backups.latest).toBe(null);
    const [{ body }, second] = await Promise.all([run('/backup'), run('/backup')]);
    expect(second.status).toBe(409); // copies pile up fast enough one by one
    const { file, bytes } = body;
    const { backups } = await read();
    expect(backups.latest).toMatchObject({ file, bytes });
    expect(statSync(join(backups.dir, file)).mode & 0o777).toBe(0o600);
  });
});
