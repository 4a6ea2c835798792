/**
 * Every catalogue passes here before it is installed or published.
 *
 * The messages are for the people who publish catalogues. They come in a fixed order, all of them at once; only
 * a look's art stops at its first fault.
 */
import { isRecord } from '#core/maths/canonicalJson';
import { isBuiltinLook } from './builtInCatalogue';
import { catalogueHash } from './catalogueHash';
import {
  backgroundFx,
  ballFx,
  ballShadings,
  defaultLookIds,
  isDefaultLook,
  type LookType,
  lookTiers,
  lookTypes,
  netPictureFx,
  netWeaves,
  paddleFx,
  paddlePatterns,
  seamShapes,
  tableFx,
  tablePatterns,
  trailKinds,
} from './lookTypes';

/**
 * Holds for looks other than the defaults, whose price must be null. Both ends are allowed: 49 is
 * refused, 50 and 5000 pass.
 */
const lookPriceRange = { min: 50, max: 5000 } as const; // Bolts

interface CatalogueCheck {
  noHash?: boolean; // the version and hash are yet to be made
  lenientFx?: boolean; // accept effects newer than this client
  locked?: readonly (readonly [id: string, type: LookType])[]; // what earlier publications held
}

type JsonRecord = Readonly<Record<string, unknown>>;
/**
 * A rule only answers yes or no and doesn't narrow the type. isText and isCount are written as
 * type guards instead, because callers go on to use the value as a string or number.
 */
type Rule = (value: unknown) => boolean;

const isText = (value: unknown): value is string => typeof value === 'string';
const isBoolean: Rule = (value) => typeof value === 'boolean';

/**
 * Zero passes; fractions, NaN, Infinity and numbers written as text do not.
 */
const isCount = (value: unknown): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0;

const isColour: Rule = (value) => isCount(value) && value <= 0xffffff;
/**
 * Comparing with the trimmed text refuses spaces at either end, such as ' Test', while spaces
 * inside are fine.
 */
const isName: Rule = (value) =>
  isText(value) && value.length >= 1 && value.length <= 32 && value.trim() === value;
/**
 * Each hyphen must have a letter or digit on both sides, so trail--x fails, as do capitals and
 * spaces.
 */
const isKebab: Rule = (value) => isText(value) && /^[a-z0-9]+(-[a-z0-9]+)*$/.test(value);
/**
 * Only lowercase hex digits may stand before the ending, so a name can't contain a slash or a path
 * such as ../secret.
 */
const isPictureName: Rule = (value) => isText(value) && /^[0-9a-f]{64}\.webp$/.test(value);
const isSeam: Rule = (value) => isText(value) && /^rgba?\([0-9., ]{5,32}\)$/.test(value);
/**
 * The length must stay equal to the number of digits that catalogueHash keeps.
 */
const isHash: Rule = (value) => isText(value) && /^[0-9a-f]{16}$/.test(value);

const oneOf =
  (names: readonly string[]): Rule =>
  (value) =>
    isText(value) && names.includes(value);

/**
 * Both ends count as inside and fractions are allowed. NaN fails, since each comparison with it is
 * false.
 */
const within =
  (min: number, max: number): Rule =>
  (value) =>
    typeof value === 'number' && value >= min && value <= max;

/**
 * The length is tested separately because every() is true for an empty array.
 */
const isColourList: Rule = (value) =>
  Array.isArray(value) && value.length >= 1 && value.length <= 4 && value.every(isColour);

/** A record with all the needed members; one that may be absent must be right when it is there. */
const recordOf =
  (needed: Readonly<Record<string, Rule>>, optional: Readonly<Record<string, Rule>> = {}): Rule =>
  (value) =>
    isRecord(value) &&
    Object.entries(needed).every(([name, rule]) => rule(value[name])) &&
    Object.entries(optional).every(([name, rule]) => value[name] === undefined || rule(value[name]));

/**
 * recordOf first makes sure that all three are numbers in range. The second isRecord refuses
 * nothing more; it lets the compiler read the members. Floor 0.6 with barrier 0.5 fails, while 0.5
 * with 0.5 passes.
 */
const isBands: Rule = (value) =>
  recordOf({ floor: within(0, 1), barrier: within(0, 1), aspect: within(1, 3) })(value) &&
  isRecord(value) &&
  Number(value.floor) <= Number(value.barrier);

/**
 * Kept as a table of rules, not a finished rule, so that a ball surface can add an optional pulse
 * to the same members.
 */
const glow = { color: isColour, size: within(0.5, 5), opacity: within(0, 1) };

/**
 * Also decides which types may be a picture at all: pictureFault refuses image art for a type that
 * has no entry here.
 */
const standInColours: Readonly<Partial<Record<LookType, Rule>>> = {
  paddle: recordOf({ rubber: isColour, handle: isColour }),
  table: recordOf({ surface: isColour, highlight: isColour }),
  background: recordOf({ sky: isColour, wall: isColour, floor: isColour }),
};

/**
 * The empty lists only complete the record. pictureFault turns those types away before it looks
 * here, and ball surfaces and net pictures are checked against ballFx and netPictureFx.
 */
const pictureFx: Readonly<Record<LookType, readonly string[]>> = {
  paddle: paddleFx,
  ball: [],
  trail: [],
  table: tableFx,
  net: [],
  background: backgroundFx,
};

/**
 * Drops 'image' from the names, so a paddle-pattern look that asks for it gets 'bad paddle style'.
 */
const paintedPatterns = (patterns: readonly string[]) => oneOf(patterns.filter((name) => name !== 'image'));

/** The art kinds that are a style record and nothing else. */
const styleArt: ReadonlyMap<unknown, { type: LookType; style: Rule }> = new Map([
  [
    'paddle-pattern',
    {
      type: 'paddle',
      style: recordOf(
        { rubber: isColour, handle: isColour, pattern: paintedPatterns(paddlePatterns) },
        { accent: isColour, aura: isColour },
      ),
    },
  ],
  [
    'table-pattern',
    {
      type: 'table',
      style: recordOf(
        {
          surface: isColour,
          highlight: isColour,
          line: isColour,
          apron: isColour,
          pattern: paintedPatterns(tablePatterns),
        },
        { marks: isColourList, accents: isColourList },
      ),
    },
  ],
  [
    'ball',
    {
      type: 'ball',
      style: recordOf(
        { color: isColour, seamShape: oneOf(seamShapes), seam: isSeam },
        { pulse: isColour, glow: recordOf(glow) },
      ),
    },
  ],
  [
    'trail',
    {
      type: 'trail',
      style: recordOf({ kind: oneOf(trailKinds), colors: isColourList, additive: isBoolean }),
    },
  ],
  [
    'net-style',
    {
      type: 'net',
      style: recordOf({ cords: isColour, tape: isColour, weave: oneOf(netWeaves) }, { posts: isColour }),
    },
  ],
  [
    'background-style',
    { type: 'background', style: recordOf({ sky: isColour, wall: isColour, floor: isColour }) },
  ],
]);

/**
 * Members not named here pass unnoticed, fx among them, which is why ballSurfaceFault checks that
 * one itself.
 */
const isBallSurface = recordOf(
  { shading: oneOf(ballShadings), color: isColour, shadow: isColour },
  {
    rotate: within(0, 60),
    glow: recordOf(glow, { pulse: isBoolean }),
    ring: recordOf({ outer: within(1.3, 3), tilt: within(-60, 60) }),
  },
);

/** Whether a picture look needs a mask of the parts that glow. */
function needsGlowMask(type: LookType, fx: unknown): boolean {
  // An effect this client doesn't know gives false, so a newer one accepted leniently needs no
  // mask.
  return (type === 'table' && (fx === 'pulse' || fx === 'flow')) || (type === 'paddle' && fx === 'glow');
}

function isFx(fx: unknown, names: readonly string[], lenient: boolean): boolean {
  // With lenient set, 'warp' passes for its length alone; an empty text or one of 33 characters
  // still fails.
  return isText(fx) && (names.includes(fx) || (lenient && fx.length >= 1 && fx.length <= 32));
}

/** A value as a message shows it, whatever it is. */
function shown(value: unknown): string {
  try {
    // stringify returns undefined for undefined or a function, and String turns that into text.
    // Strings keep their quotes in the message.
    return String(JSON.stringify(value));
  } catch {
    // Reached for a value that stringify throws on, such as a record that contains itself or a
    // bigint.
    return typeof value;
  }
}

/** The first fault of a look's art, in a list; an empty list when it can be drawn. */
function checkLookArt(look: { art?: unknown }, id: string, type: LookType, lenient = false): string[] {
  const fault = artFault(look.art, id, type, lenient);
  return fault === null ? [] : [`${id}: ${fault}`];
}

/**
 * Returns the fault without the id, which checkLookArt puts in front, or null for sound art. Kinds
 * with pictures or a special condition are handled in the switch; the others fall through to the
 * styleArt table.
 */
function artFault(art: unknown, id: string, type: LookType, lenient: boolean): string | null {
  if (!isRecord(art)) return 'no art';
  switch (art.kind) {
    case 'builtin':
      return isBuiltinLook(id) ? null : 'builtin art on a look the client does not draw';
    case 'image':
      return pictureFault(art, type, lenient);
    case 'ball-surface':
      return ballSurfaceFault(art, type, lenient);
    case 'net-picture':
      return netPictureFault(art, type, lenient);
  }
  // A Map finds only what was put in it. On a plain object the kind 'constructor' would find an
  // inherited member.
  const rule = styleArt.get(art.kind);
  if (!rule) return 'unknown art kind';
  // Comes before the style check, so trail art on a ball is named as such and not as a bad style.
  if (type !== rule.type) return `${rule.type} art on a ${type}`;
  return rule.style(art.style) ? null : `bad ${rule.type} style`;
}

function pictureFault(art: JsonRecord, type: LookType, lenient: boolean): string | null {
  const coloursHold = standInColours[type];
  if (!coloursHold) return `image art on a ${type}`;

  const { files, colors, bands, fx, accent } = art;
  // Absent names and badly formed ones get different messages: a missing low is 'without files',
  // while '../secret' is a bad file name.
  if (!isRecord(files) || !isText(files.high) || !isText(files.low)) return 'image art without files';
  if (!isPictureName(files.high) || !isPictureName(files.low)) return 'bad image file name';
  if (!coloursHold(colors)) return 'bad image stand-in colours';
  // Bands are refused on a paddle or table even when their numbers are right; a background may
  // leave them out.
  if (bands !== undefined && (type !== 'background' || !isBands(bands))) return 'bad background bands';
  if (fx !== undefined && !isFx(fx, pictureFx[type], lenient)) return unknownFx(fx, type, pictureFx[type]);
  if (accent !== undefined && !isColour(accent)) return 'accent must be a colour 0xRRGGBB';

  // By now fx is either absent or accepted. A missing mask matters only if the effect needs one,
  // while a paddle or table may carry a mask without any effect.
  if (files.glow === undefined) {
    return needsGlowMask(type, fx) ? `fx ${fx} needs a glow mask (files.glow)` : null;
  }
  if (type === 'background') return 'a glow mask (files.glow) is for paddle and table pictures only';
  return isPictureName(files.glow) ? null : 'bad glow file name';
}

function ballSurfaceFault(art: JsonRecord, type: LookType, lenient: boolean): string | null {
  if (type !== 'ball') return `ball art on a ${type}`;

  const { files, style } = art;
  if (!isRecord(files) || !isText(files.high) || !isText(files.low)) return 'ball art without files';
  if (!isPictureName(files.high) || !isPictureName(files.low)) return 'bad image file name';
  if (files.ring !== undefined && !isPictureName(files.ring)) return 'bad ring file name';
  if (!isRecord(style)) return 'bad ball surface';
  if (style.fx !== undefined && !isFx(style.fx, ballFx, lenient)) return unknownFx(style.fx, type, ballFx);
  // The ring's picture and its placement must come together: both present or both absent. Either
  // one alone is a bad ball surface.
  const ringFits = (files.ring === undefined) === (style.ring === undefined);
  return ringFits && isBallSurface(style) ? null : 'bad ball surface';
}

function netPictureFault(art: JsonRecord, type: LookType, lenient: boolean): string | null {
  if (type !== 'net') return `net art on a ${type}`;

  const { files, style } = art;
  if (!isRecord(files) || !isText(files.mesh) || !isText(files.tape)) return 'net art without files';
  if (!isPictureName(files.mesh) || !isPictureName(files.tape)) return 'bad image file name';
  // Built on each call because the fx rule depends on lenient. Here fx and accent are both
  // required, and an unknown effect is reported as a bad style, without the list of names.
  const isStyle = recordOf(
    { fx: (fx) => isFx(fx, netPictureFx, lenient), accent: isColour },
    { posts: isColour },
  );
  return isStyle(style) ? null : 'bad net picture style';
}

function unknownFx(fx: unknown, type: LookType, names: readonly string[]): string {
  return `fx ${shown(fx)} is not a ${type} effect (${names.join(', ')})`;
}

/** All faults of a catalogue; an empty list when it can be installed. Takes any value and never throws. */
export function validateCatalogue(value: unknown, check: CatalogueCheck = {}): string[] {
  if (!isRecord(value)) return ['not a catalogue'];
  const { version, hash, items, sets } = value;

  const faults: string[] = [];
  if (!check.noHash && !isCount(version)) faults.push('bad version');
  // The checks below need both items and sets, so a lack of either ends here, with any version
  // fault kept in front.
  if (!Array.isArray(items)) return [...faults, 'no items'];
  if (!isRecord(sets)) return [...faults, 'no sets'];

  for (const [key, set] of Object.entries(sets)) {
    if (!isKebab(key)) faults.push(`set key not kebab-case: ${key}`);
    if (!isRecord(set) || !isName(set.name)) faults.push(`set ${key} has no valid name`);
  }

  // Holds only looks with a known type. The checks on duplicates, defaults and published looks all
  // read it, so a look of bad type also counts as missing or removed there.
  const typeOfLook = new Map<string, LookType>();
  const firstOfType = new Map<LookType, string>();
  const setPlaces = new Set<string>();
  for (const look of items) {
    if (!isRecord(look) || !isText(look.id)) {
      faults.push('a look without an id');
      continue;
    }
    const { id } = look;
    // A duplicate is still checked in full. Its type replaces the earlier one in typeOfLook, but
    // firstOfType keeps the first id.
    if (typeOfLook.has(id)) faults.push(`duplicate id ${id}`);
    if (!isKebab(id)) faults.push(`id not kebab-case: ${id}`);
    // Finding the name in the list gives a value typed as LookType, and anything that isn't one of
    // the names gives undefined.
    const type = lookTypes.find((name) => name === look.type);
    if (!type) {
      faults.push(`${id}: bad type`);
      continue;
    }
    typeOfLook.set(id, type);
    if (!firstOfType.has(type)) firstOfType.set(type, id);

    faults.push(...memberFaults(look, id, type));
    faults.push(...(isDefaultLook(id) ? defaultLookFaults(look, id) : priceFaults(look, id)));
    if (look.set !== undefined) {
      // hasOwn keeps 'constructor' from passing as a set. The text test must come first: turning {
      // toString: 1 } into a key would throw.
      if (!isText(look.set) || !Object.hasOwn(sets, look.set)) {
        faults.push(`${id}: unknown set ${isText(look.set) ? look.set : shown(look.set)}`);
      } else {
        // One look of each type per set: a second trail in tornado makes 'tornado trail' again and
        // is reported.
        const place = `${look.set} ${type}`;
        if (setPlaces.has(place)) faults.push(`set ${look.set} has two ${type} looks`);
        setPlaces.add(place);
      }
    }
    faults.push(...checkLookArt(look, id, type, check.lenientFx));
  }

  for (const type of lookTypes) {
    const id = defaultLookIds[type];
    const first = firstOfType.get(type);
    // Only these two types may be absent altogether. Once a net is listed, net-classic is required
    // as well.
    if (first === undefined && (type === 'net' || type === 'background')) continue;
    // Fails both when the default is absent and when its id is listed under another type.
    if (typeOfLook.get(id) !== type) faults.push(`default ${type} look ${id} missing`);
    else if (first !== id) faults.push(`default ${id} must come first of its type`);
  }

  for (const [id, type] of check.locked ?? []) {
    const now = typeOfLook.get(id);
    if (now === undefined) faults.push(`${id} was published and can never be removed`);
    else if (now !== type) faults.push(`${id} was a ${type} and can never change type`);
  }

  if (check.noHash) return faults;
  // A malformed hash is reported beside other faults, but the content is hashed only when nothing
  // else is wrong.
  if (!isHash(hash)) faults.push('bad hash');
  else if (faults.length === 0 && hash !== hashOf(items, sets))
    faults.push('hash does not match the content');
  return faults;
}

function memberFaults(look: JsonRecord, id: string, type: LookType): string[] {
  const { from, until } = look;
  const faults: string[] = [];
  if (!id.startsWith(`${type}-`)) faults.push(`id ${id} does not start with its type`);
  if (!isName(look.name)) faults.push(`${id}: bad name`);
  if (!oneOf(lookTiers)(look.tier)) faults.push(`${id}: bad tier`);
  if (!isBoolean(look.onSale)) faults.push(`${id}: onSale must be true or false`);
  if (!isCount(look.addedAt)) faults.push(`${id}: bad addedAt`);
  if (from !== undefined && !isCount(from)) faults.push(`${id}: bad from`);
  if (until !== undefined && !isCount(until)) faults.push(`${id}: bad until`);
  // Compared only when both are valid, so from '5' gives just 'bad from'. Equal times are refused
  // because isOnSale needs from <= now < until, which 5 and 5 can't meet.
  if (isCount(from) && isCount(until) && from >= until) faults.push(`${id}: from is not before until`);
  return faults;
}

function defaultLookFaults(look: JsonRecord, id: string): string[] {
  const faults: string[] = [];
  // Exactly null: 0 or a missing price is a fault too.
  if (look.price !== null) faults.push(`default ${id} must be free (price null)`);
  // Three conditions share one message, so a default that breaks several is reported once.
  if (look.set !== undefined || look.resetCost !== undefined || look.tier !== 'common') {
    faults.push(`default ${id} must be a common look outside any set`);
  }
  return faults;
}

function priceFaults(look: JsonRecord, id: string): string[] {
  const { price, tier, resetCost } = look;
  const { min, max } = lookPriceRange;
  const faults: string[] = [];
  // isCount goes first, so null, text and fractions fail before the range is compared.
  if (!isCount(price) || price < min || price > max) {
    faults.push(`${id}: price must be whole Bolts from ${min} to ${max}`);
  }
  if (tier === 'mythic') {
    // Compared strictly, so the text '1' is refused. Any other tier, even an unknown one, must
    // leave resetCost out.
    if (resetCost !== 1 && resetCost !== 2 && resetCost !== 3) {
      faults.push(`mythic ${id} needs a reset cost of 1, 2 or 3`);
    }
  } else if (resetCost !== undefined) {
    faults.push(`${id} is not mythic but has a reset cost`);
  }
  return faults;
}

/** Null for content nested too deep to be written down. */
function hashOf(items: readonly unknown[], sets: object): string | null {
  try {
    return catalogueHash(items, sets);
  } catch {
    // Null never equals a well-formed hash, so the caller reports a mismatch instead of throwing.
    return null;
  }
}
