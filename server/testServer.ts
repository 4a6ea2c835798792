/** The server as tests meet it: over HTTP, on each database, with a clock and a random source that they turn. */

import { randomBytes } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { FastifyInstance, InjectOptions } from 'fastify';
import { Client } from 'pg';
import { afterAll, afterEach, beforeAll, describe } from 'vitest';
import type { AccountUser } from '#wire/account';
import type { SettingsPatch } from '#wire/settingsRules';
import { findPostgres } from '../tests/findPostgres.mjs';
import { createServer } from './createServer';
import { openDatabase } from './database/openDatabase';
import { startCluster, type TestCluster } from './database/testCluster';
import { openServices, type Services } from './services';
import { readSettings, type ServerSettings } from './settings';

interface Player {
  id: string;
  token: string;
  user: AccountUser;
}

type StartServer = (changes?: Partial<ServerSettings>) => Promise<TestServer>;

const noon = Date.UTC(2026, 5, 15, 12);

export class TestServer {
  constructor(
    readonly app: FastifyInstance,
    readonly services: Services,
    readonly clock: { now: number },
    readonly log: readonly string[],
  ) {}

  /** `token` signs the request; a body is sent as JSON. */
  async call(method: 'GET' | 'POST' | 'PUT' | 'DELETE', path: string, body?: object, token?: string) {
    const headers = token ? { authorization: `Bearer ${token}` } : {};
    const request: InjectOptions = { method, url: path, headers, ...(body && { payload: body }) };
    const reply = await this.app.inject(request);
    const isJson = String(reply.headers['content-type']).startsWith('application/json');
    return { status: reply.statusCode, headers: reply.headers, body: isJson ? reply.json() : null };
  }

  /** A new account, signed in. Its password is "correct horse". */
  async signUp(username: string): Promise<Player> {
    const { body } = await this.call('POST', '/api/auth/register', {
      username,
      password: 'correct horse',
      country: 'GB',
    });
    return { id: body.user.id, token: body.token, user: body.user };
  }

  /** As an operator would, in force at once. */
  async changeSettings(patch: SettingsPatch): Promise<void> {
    const { database, gameSettings, published } = this.services;
    await database.transaction((tx) => gameSettings.change(tx, patch));
    await published.read();
  }
}

/** Makes the claims on the file and on PostgreSQL. Each server they start has a database of its own. */
export function onBothDatabases(claims: (startServer: StartServer) => void): void {
  describe('on the file', () => claims(servers(() => ':memory:')));

  const programs = findPostgres();
  describe.skipIf(!programs)('on PostgreSQL', () => {
    let cluster: TestCluster | null = null;
    let databases = 0;
    const address = (database: string) => cluster?.address(database) ?? '';
    beforeAll(async () => {
      cluster = await startCluster(programs ?? '');
      const model = await openDatabase(address('template1'), console.error); // copied into each new one
      await model.close();
    }, 60_000); // machines that have other work
    afterAll(() => cluster?.stop());

    claims(
      servers(async () => {
        databases += 1;
        const name = `test_${databases}`;
        const client = new Client(address('postgres'));
        await client.connect();
        await client.query(`create database ${name}`);
        await client.end();
        return address(name);
      }),
    );
  });
}

function servers(newDatabase: () => string | Promise<string>): StartServer {
  const running: FastifyInstance[] = [];
  const dataDir = mkdtempSync(join(tmpdir(), 'kestrova-'));
  afterEach(async () => {
    for (const app of running.splice(0)) await app.close();
  });
  afterAll(() => rmSync(dataDir, { recursive: true }));

  return async (changes) => {
    const clock = { now: noon };
    const settings: ServerSettings = {
      ...readSettings({ DATA_DIR: dataDir, SITE_URL: 'https://play.example' }),
      database: await newDatabase(),
      passwordCost: { memoryCost: 8, timeCost: 1 },
      ...changes,
    };
    const log: string[] = [];
    const world = { now: () => clock.now, randomBytes };
    const services = await openServices(settings, world, (line) => log.push(line));
    const app = await createServer(services, null);
    running.push(app);
    return new TestServer(app, services, clock, log);
  };
}
