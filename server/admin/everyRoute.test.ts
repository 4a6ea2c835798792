import { expect, test } from 'vitest';
import { onBothDatabases, type TestServer } from '../testServer';
import { hireOperators } from './testOperators';

/** What an admin may do; all else needs a higher rank. A new route stands here, or is closed to admins. */
const openToAdmins = `
  GET /stats  GET /metrics
  GET /players  GET /players/:id  POST /players/:id/notes
  POST /players/:id/email  POST /players/:id/email/confirm  POST /players/:id/email/resend
  POST /players/:id/reset-link  POST /players/:id/password  POST /players/:id/exempt  PUT /players/:id/stats
  POST /players/:id/username  POST /players/:id/must-rename  PUT /players/:id/leaderboard
  GET /players/:id/sessions  POST /players/:id/sessions/revoke
  POST /players/:id/bans  POST /bans/:ban/lift
  POST /players/:id/xp  POST /players/:id/rating  POST /players/:id/streak
  GET /players/:id/tour  POST /players/:id/tour/reset  GET /players/:id/timeline  GET /players/:id/wallet
  GET /players/:id/looks  POST /players/:id/looks/unequip  GET /players/:id/messages  POST /players/:id/messages
  GET /matches  GET /matches/:match
  GET /errors  POST /errors/:id/resolve  POST /errors/:id/reopen  GET /audit
`
  .trim()
  .split(/\s{2,}/);

interface Route {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  path: string; // below /api/admin
}

/** As the server itself knows them, so that none is forgotten here. */
function adminRoutesOf({ app }: TestServer): Route[] {
  const routes: Route[] = [];
  const above: string[] = [];
  for (const line of app.printRoutes({ commonPrefix: false }).split('\n')) {
    const [, branch = '', part = '', methods = ''] = /^([│├└─\s]*)(\S+)(?: \((.+)\))?$/.exec(line) ?? [];
    const depth = branch.length / 4;
    above.splice(depth - 1, above.length, part);
    const [, path] = /^\/api\/admin(\/.+)$/.exec(above.join('')) ?? [];
    if (!path) continue;
    for (const method of ['GET', 'POST', 'PUT', 'DELETE'] as const) {
      if (methods.split(', ').includes(method)) routes.push({ method, path });
    }
  }
  return routes;
}

onBothDatabases((startServer) => {
  test('no route of the operators opens to a stranger, a player, or an admin who ranks too low', async () => {
    const server = await startServer();
    const { admin } = await hireOperators(server);
    const player = await server.signUp('Pia');
    const routes = adminRoutesOf(server);
    expect(routes.length).toBeGreaterThan(60);

    const answer = async ({ method, path }: Route, token?: string) => {
      const address = `/api/admin${path.replace(/:\w+/g, player.id)}`;
      const { status, body } = await server.call(method, address, method === 'GET' ? undefined : {}, token);
      return `${status} ${body?.error}`;
    };
    const refusing = async (refusal: string, token?: string) => {
      const names: string[] = [];
      for (const route of routes) {
        if ((await answer(route, token)) === refusal) names.push(`${route.method} ${route.path}`);
      }
      return names.sort();
    };
    const all = routes.map(({ method, path }) => `${method} ${path}`).sort();
    expect(await refusing('401 signed-out')).toEqual(all);
    expect(await refusing('403 forbidden', player.token)).toEqual(all);
    const closed = await refusing('403 forbidden', admin.token);
    expect(all.filter((name) => !closed.includes(name))).toEqual(openToAdmins.toSorted());
  });
});
