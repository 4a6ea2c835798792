/**
 * Dresses the arena: which look each side shows, and the textures that takes.
 *
 * Every setter stores what was asked for and calls `refresh`, which applies all of it anew. Textures are kept by key
 * while something shows them; the arena's own classic ones are never disposed here.
 */
import type { Texture } from 'three';
import { clientConfig } from '#clientConfig';
import { lookById } from '#core/catalogue/currentCatalogue';
import { defaultLookIds, type LookSet } from '#core/catalogue/lookTypes';
import { resolveShownLooks } from '#core/catalogue/offeredLooks';
import type { RubberKind } from '#core/match/matchRules';
import type { Side } from '#core/physics/physicsConfig';
import type { OpponentFx, TourPaddleSpec } from '#core/tour/tourTypes';
import { builtInPaddleStyles } from '#paint/builtInStyles';
import { lookSeed, resolvePaddleStyle } from '#paint/lookStyles';
import { designNationPaddle, designTourLookPaddle, paddleDesignKey } from '#paint/opponentStyling';
import { nationPaddleTexture, paddleTexture, patternedPaddleTexture } from '#paint/paddlePainter';
import type { ArenaFrame } from '#view/arenaFrame';
import type { LooksTargets, SceneLooksPort } from '#view/sceneLooks';

type OwnSlot = 'table' | 'net' | 'background';
type OwnLooks = Pick<LookSet, OwnSlot>;
type PerSide<T> = [T, T];

/** A texture to show: the arena's own, or one to keep under a key. */
type PaddlePicture = { own: Texture } | { key: string; make(): Texture };

const ownSlots: readonly OwnSlot[] = ['table', 'net', 'background'];
const classicPaddle = builtInPaddleStyles['paddle-classic'];

const withRubber = (key: string, rubber: RubberKind) => (rubber === 'inverted' ? key : `${key}@${rubber}`);

export class SceneLooks implements SceneLooksPort {
  spinHints = true;
  trailMs = 90;
  readonly ghostScale = 1;
  readonly tableOverlay = false;

  private viewSide: Side = 0;
  private readonly requested: PerSide<Readonly<Partial<LookSet>>> = [{}, {}];
  private readonly looks: PerSide<LookSet> = [{ ...defaultLookIds }, { ...defaultLookIds }];
  private requestedOwn: Readonly<Partial<OwnLooks>> = {};
  private own: OwnLooks = resolveOwn({});
  private readonly rubbers: PerSide<RubberKind> = ['inverted', 'inverted'];
  private readonly tourPaddles: PerSide<TourPaddleSpec | null> = [null, null];
  private readonly opponentFx: PerSide<OpponentFx | null> = [null, null];
  private readonly opponentAuras: PerSide<number | null> = [null, null];
  private preview: Readonly<Partial<LookSet>> = {};
  private readonly textures = new Map<string, Texture>();

  constructor(private readonly targets: LooksTargets) {}

  setViewSide(side: Side): void {
    this.viewSide = side;
    this.refresh();
  }

  setLooks(side: Side, looks: Readonly<Partial<LookSet>>): void {
    this.requested[side] = { ...looks };
    this.looks[side] = resolveShownLooks(looks);
    this.refresh();
  }

  setOwnLooks(looks: Readonly<Partial<OwnLooks>>): void {
    this.requestedOwn = { ...this.requestedOwn, ...looks };
    this.own = resolveOwn(this.requestedOwn);
    this.refresh();
  }

  setRubber(side: Side, rubber: RubberKind): void {
    if (this.rubbers[side] === rubber) return;
    this.rubbers[side] = rubber;
    this.refresh();
  }

  setTourPaddle(side: Side, spec: TourPaddleSpec | null): void {
    if (JSON.stringify(this.tourPaddles[side]) === JSON.stringify(spec)) return;
    this.tourPaddles[side] = structuredClone(spec);
    this.refresh();
  }

  setOpponentFx(side: Side, fx: OpponentFx | null): void {
    this.opponentFx[side] = fx;
  }

  setOpponentAura(side: Side, colour: number | null): void {
    this.opponentAuras[side] = colour;
  }

  /** The catalogue may have changed any look but the built-in ones. */
  catalogChanged(): void {
    for (const side of [0, 1] as const) this.looks[side] = resolveShownLooks(this.requested[side]);
    this.own = resolveOwn(this.requestedOwn);
    this.keepTextures((key) => Object.hasOwn(builtInPaddleStyles, key.split(/[#@]/, 1)[0]));
    this.refresh();
  }

  previewLook(id: string | null): void {
    const look = id === null ? null : lookById(id);
    if (id === null) this.preview = {};
    else if (look) this.preview = { ...this.preview, [look.type]: id };
    this.refresh();
  }

  previewLooks(ids: readonly string[]): void {
    const looks = ids.map(lookById).filter((look) => look !== null);
    this.preview = Object.fromEntries(looks.map(({ type, id }) => [type, id]));
    this.refresh();
  }

  describe(): unknown {
    return {
      sides: [this.shown(0), this.shown(1)],
      rubbers: [...this.rubbers],
      tourPaddles: [...this.tourPaddles],
      opponentAura: [...this.opponentAuras],
      ...this.own,
      ball: defaultLookIds.ball,
    };
  }

  private shown(side: Side): LookSet {
    return side === this.viewSide ? { ...this.looks[side], ...this.preview } : this.looks[side];
  }

  /** A look on show is shown in its own rubber. */
  private rubberShown(side: Side): RubberKind {
    const previewing = side === this.viewSide && Object.keys(this.preview).length > 0;
    return previewing ? 'inverted' : this.rubbers[side];
  }

  private refresh(): void {
    const shown = new Set<string>();
    for (const side of [0, 1] as const) {
      const picture = this.paddlePicture(side);
      if ('key' in picture) shown.add(picture.key);
      const texture = 'own' in picture ? picture.own : this.texture(picture.key, picture.make);
      const { material } = this.targets.rackets[side];
      if (material.map !== texture) material.map = texture;
    }
    this.keepTextures((key) => shown.has(key));
  }

  private paddlePicture(side: Side): PaddlePicture {
    const rubber = this.rubberShown(side);
    const spec = this.tourPaddles[side];
    if (spec?.kind === 'nation') return nationPicture(designNationPaddle(spec.country, spec.colors), rubber);
    const id = spec ? spec.id : this.shown(side).paddle;
    const style = resolvePaddleStyle(id);
    if (style !== classicPaddle) {
      return {
        key: withRubber(id, rubber),
        make: () => patternedPaddleTexture(style, lookSeed(id), rubber),
      };
    }
    if (spec) return nationPicture(designTourLookPaddle(id), rubber); // not in this catalogue
    if (rubber === 'inverted') return { own: this.targets.classic.rackets[side] };
    return { key: withRubber('paddle-classic', rubber), make: () => classicPaddleWith(rubber) };
  }

  private texture(key: string, make: () => Texture): Texture {
    let texture = this.textures.get(key);
    if (!texture) {
      texture = make();
      this.textures.set(key, texture);
    }
    return texture;
  }

  private keepTextures(wanted: (key: string) => boolean): void {
    for (const [key, texture] of this.textures) {
      if (wanted(key)) continue;
      texture.dispose();
      this.textures.delete(key);
    }
  }

  // Each frame and each event: nothing moves with the classic looks.

  setArcade(): void {}
  setTornado(): void {}
  setCityActive(): void {}
  setFov(): void {}
  setLowCost(): void {}
  setEffectsLow(): void {}
  update(): void {}
  trailHit(): void {}
  trailBounce(): void {}
  netTouch(): void {}

  demoFrame(frame: ArenaFrame): ArenaFrame {
    return frame;
  }

  ballSquash(): null {
    return null;
  }

  ballScale(): number {
    return 1;
  }
}

function resolveOwn(requested: Readonly<Partial<OwnLooks>>): OwnLooks {
  const own = { ...defaultLookIds };
  for (const slot of ownSlots) {
    const id = requested[slot];
    if (id && lookById(id)?.type === slot) own[slot] = id;
  }
  const { table, net, background } = own;
  return { table, net, background };
}

function nationPicture(design: ReturnType<typeof designNationPaddle>, rubber: RubberKind): PaddlePicture {
  return {
    key: withRubber(paddleDesignKey(design), rubber),
    make: () => nationPaddleTexture(design, rubber),
  };
}

function classicPaddleWith(surface: Exclude<RubberKind, 'inverted'>): Texture {
  const { rubberColor, handleColor } = clientConfig.visuals;
  return paddleTexture({ rubber: rubberColor, handle: handleColor, seed: 1, surface });
}
