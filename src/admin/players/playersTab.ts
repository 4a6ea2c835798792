import './players.css';
import type { AdminContext, AdminTab } from '#admin/kit/AdminContext';
import { PlayerDossier } from './PlayerDossier';
import { PlayersDirectory } from './PlayersDirectory';

let directory = new PlayersDirectory();
let dossier: PlayerDossier | null = null;

/** The dossier of the account in the address. */
function openDossier(ctx: AdminContext): PlayerDossier {
  if (dossier?.id !== ctx.route.id) dossier = new PlayerDossier(ctx.route.id, ctx);
  return dossier;
}

export const playersTab: AdminTab = {
  id: 'players',
  label: 'Players',
  group: 'People',
  role: 'admin',
  load: (ctx) => (ctx.route.id ? openDossier(ctx) : directory).load(ctx),
  render: (ctx) => (ctx.route.id ? openDossier(ctx) : directory).render(ctx),
  reset() {
    directory = new PlayersDirectory();
    dossier = null;
  },
};
