/**
 * Which looks the arena shows.
 *
 * Each player wears a set. Table, net and background stand once, by the choice of whoever looks at them, and that
 * player may try looks on. What is asked for is remembered, so that another catalogue can be asked again.
 */
import { clientConfig } from '#clientConfig';
import { lookById } from '#core/catalogue/currentCatalogue';
import { defaultLookIds, type LookSet } from '#core/catalogue/lookTypes';
import { resolveShownLooks } from '#core/catalogue/offeredLooks';
import type { RubberKind } from '#core/match/matchRules';
import { otherSide, type Side } from '#core/physics/physicsConfig';

export type Looks = Readonly<Partial<LookSet>>;

/** Looks that take the place of what is worn, for pictures and tests. */
export interface ForcedLooks {
  readonly local: Looks;
  readonly opponent: Looks;
}

const roomSlots = ['table', 'net', 'background'] as const;
type RoomLooks = Pick<LookSet, (typeof roomSlots)[number]>;

export class Wardrobe {
  // What comes of it.
  readonly shown: [LookSet, LookSet] = [{ ...defaultLookIds }, { ...defaultLookIds }]; // by side
  room: Readonly<RoomLooks> = defaultLookIds;
  triedLately: readonly string[] = []; // oldest first

  readonly worn: [Looks, Looks] = [{}, {}]; // by side, also below what is tried on

  private viewSide: Side = 0;
  private ownRoom: Looks = {};
  private triedOn: Looks = {};
  private readonly rubbers: [RubberKind, RubberKind] = ['inverted', 'inverted'];

  /** Another catalogue may know other looks. */
  resolve(): void {
    const { shown, worn, triedOn } = this;
    for (const side of [0, 1] as const) shown[side] = resolveShownLooks(worn[side]);
    Object.assign(shown[this.viewSide], triedOn);
    const { table, net, background } = defaultLookIds;
    const room: RoomLooks = { table, net, background };
    for (const slot of roomSlots) {
      const id = triedOn[slot] ?? this.ownRoom[slot];
      if (id && lookById(id)?.type === slot) room[slot] = id;
    }
    this.room = room;
  }

  setViewSide(side: Side): void {
    this.viewSide = side;
    this.resolve();
  }

  wear(side: Side, looks: Looks): void {
    this.worn[side] = { ...looks };
    this.resolve();
  }

  setRoom(looks: Readonly<Partial<RoomLooks>>): void {
    this.ownRoom = { ...this.ownRoom, ...looks };
    this.resolve();
  }

  force({ local, opponent }: ForcedLooks): void {
    this.worn[this.viewSide] = local;
    this.worn[otherSide(this.viewSide)] = opponent;
    this.ownRoom = local;
    this.resolve();
  }

  /** In addition to what is tried on already, but in place of another look of its type. */
  tryOn(id: string): void {
    const look = lookById(id);
    if (!look) return;
    this.triedOn = { ...this.triedOn, [look.type]: id };
    const others = this.triedLately.filter((each) => each !== id);
    this.triedLately = [...others, id].slice(-clientConfig.visuals.looks.previewKeep);
    this.resolve();
  }

  /** All at once, and nothing else. */
  tryOnAll(ids: readonly string[]): void {
    this.triedOn = {};
    for (const id of ids) this.tryOn(id);
    this.resolve();
  }

  takeOff(): void {
    this.triedOn = {};
    this.triedLately = [];
    this.resolve();
  }

  isTryingOn(type: 'ball' | 'trail'): boolean {
    return this.triedOn[type] !== undefined;
  }

  /** False when it was on already. */
  setRubber(side: Side, rubber: RubberKind): boolean {
    const isNew = this.rubbers[side] !== rubber;
    this.rubbers[side] = rubber;
    return isNew;
  }

  /** A look that is tried on shows its own face. */
  rubber(side: Side): RubberKind {
    const isTryingOn = side === this.viewSide && Object.keys(this.triedOn).length > 0;
    return isTryingOn ? 'inverted' : this.rubbers[side];
  }
}
