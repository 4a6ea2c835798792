/**
 * The one catalogue that every screen, the store and the arena read: the built-in one until a valid catalogue
 * has been installed over it.
 */
import { builtInCatalogue, defaultLooks } from './builtInCatalogue';
import { validateCatalogue } from './catalogueValidator';
import {
  type Catalogue,
  defaultLookIds,
  type LookItem,
  type LookSet,
  type LookType,
  lookTypes,
} from './lookTypes';

interface Shelf {
  catalogue: Catalogue; // as installed; nobody changes it
  looks: readonly LookItem[]; // its items, then the default looks that it lacks
  byId: ReadonlyMap<string, LookItem>;
}

function makeShelf(catalogue: Catalogue): Shelf {
  const listed = new Set(catalogue.items.map((look) => look.id));
  const looks = [...catalogue.items, ...defaultLooks.filter((look) => !listed.has(look.id))];
  return { catalogue, looks, byId: new Map(looks.map((look) => [look.id, look])) };
}

let shelf = makeShelf(builtInCatalogue);

/** The same record until another catalogue is installed. */
export function getCatalogue(): Catalogue {
  return shelf.catalogue;
}

/** Makes a catalogue the current one, or throws and leaves everything as it was. */
export function installCatalogue(value: unknown): void {
  assertCatalogue(value);
  shelf = makeShelf(value);
}

function assertCatalogue(value: unknown): asserts value is Catalogue {
  const faults = validateCatalogue(value, { lenientFx: true });
  if (faults.length > 0) throw new Error(`invalid catalogue: ${faults.slice(0, 5).join('; ')}`);
}

export function lookById(id: string): LookItem | null {
  return shelf.byId.get(id) ?? null;
}

export function looksOfType<T extends LookType>(type: T): Extract<LookItem, { type: T }>[] {
  return shelf.looks.filter((look): look is Extract<LookItem, { type: T }> => look.type === type);
}

export function looksOfSet(set: string): LookItem[] {
  return shelf.looks.filter((look) => look.set === set);
}

export function setName(set: string): string | null {
  const { sets } = shelf.catalogue;
  return Object.hasOwn(sets, set) ? sets[set].name : null;
}

/** Whether a look can be bought at this time, in ms since 1970. */
export function isOnSale(look: LookItem, now: number): boolean {
  return (
    look.onSale &&
    look.price !== null &&
    (look.from === undefined || look.from <= now) &&
    (look.until === undefined || look.until > now)
  );
}

/** Reads what a player has on: a slot without a known look of its type gets the type's default. */
export function resolveEquipped(value: unknown): LookSet {
  const equipped = new Map<string, unknown>(
    typeof value === 'object' && value !== null ? Object.entries(value) : [],
  );
  const looks = { ...defaultLookIds };
  for (const type of lookTypes) {
    const id = equipped.get(type);
    if (typeof id === 'string' && lookById(id)?.type === type) looks[type] = id;
  }
  return looks;
}
