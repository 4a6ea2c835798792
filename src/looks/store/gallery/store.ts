/**
 * The Store by itself, with a toy of a game behind it. Only the development server serves this page:
 * /src/looks/store/gallery/store.html#paddles opens that sheet, with the built-in looks. With ?all it sells
 * the catalogue of the game's server that runs beside it.
 */

import { installCatalogue } from '#core/catalogue/currentCatalogue';
import { StoreScreen } from '#looks/store/StoreScreen';
import { newStoreView, type StoreView } from '#looks/store/storeView';
import { ToyStore } from './toyStore';

const layer = document.getElementById('ui') ?? document.body;

const inventory = (): StoreView => ({ ...newStoreView(), section: 'inventory' });

const sheets: Readonly<Record<string, (toy: ToyStore) => StoreView>> = {
  featured: () => newStoreView(),
  paddles: () => newStoreView('paddle', 'paddle-lava'),
  mythic: () => newStoreView('ball', 'ball-supernova'),
  trails: () => newStoreView('trail'),
  poor: (toy) => {
    toy.bolts = 120;
    return newStoreView('table', 'table-synthwave');
  },
  inventory,
  tables: () => ({ ...inventory(), inventory: { tab: 'table', selected: null } }),
  'signed-out': (toy) => {
    toy.player = { ...toy.player, signedIn: false, supported: false, looks: null, resets: 0 };
    return newStoreView();
  },
  offline: (toy) => {
    toy.player = { ...toy.player, signedIn: false, supported: false, looks: null, resets: 0, offline: true };
    return newStoreView();
  },
  email: (toy) => {
    toy.player = { ...toy.player, emailLocked: true };
    return newStoreView();
  },
  closed: (toy) => {
    toy.status = 'error';
    return newStoreView();
  },
};

document.body.dataset.sheets = Object.keys(sheets).join(' ');

function show(): void {
  const toy = new ToyStore();
  const view = (sheets[location.hash.slice(1)] ?? sheets.featured)(toy);
  const screen = new StoreScreen(toy, view);
  const menus = document.createElement('div');
  menus.className = 'menus';
  menus.append(screen.element);
  layer.replaceChildren(menus);
  Object.assign(window, { toy });
}

if (location.search === '?all') installCatalogue(await (await fetch('/api/catalog')).json());
addEventListener('hashchange', show);
show();
