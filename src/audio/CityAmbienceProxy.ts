/** The game's handle on the city ambience, whose code loads when the first city of the World Tour comes into sight. */
import type { CrowdSink } from '#view/crowdPointInfo';
import type { AmbienceHost, CityAmbienceOptions } from './ambienceHost';
import type { CityAmbience } from './cityAmbience/CityAmbience';

async function loadCityAmbience(host: AmbienceHost): Promise<CityAmbience> {
  const { CityAmbience } = await import('./cityAmbience/CityAmbience');
  return new CityAmbience(host);
}

export class CityAmbienceProxy {
  readonly crowd: CrowdSink = {
    rally: (hits) => this.inst?.crowd.rally(hits),
    point: (who, info) => this.inst?.crowd.point(who, info),
    matchEnd: (won) => this.inst?.crowd.matchEnd(won),
  };
  private inst: CityAmbience | null = null;
  private loading = false;
  private _enabled = true;
  private _lowCost = false;
  private city: string | null = null;
  private opts: CityAmbienceOptions | undefined;
  private pending: { id: string; opts?: CityAmbienceOptions } | null = null; // the last city to prepare

  constructor(
    private readonly host: AmbienceHost,
    private readonly load: (host: AmbienceHost) => Promise<CityAmbience> = loadCityAmbience,
  ) {}

  get loaded(): boolean {
    return this.inst !== null;
  }

  get enabled(): boolean {
    return this._enabled;
  }

  set enabled(enabled: boolean) {
    this._enabled = enabled;
    if (this.inst) this.inst.enabled = enabled;
    else if (this.city !== null) this.ensure();
  }

  /** The crowd's reactions only, for devices that have enough to do. */
  set lowCost(lowCost: boolean) {
    this._lowCost = lowCost;
    if (this.inst) this.inst.lowCost = lowCost;
  }

  /** The city of the match that starts, or none. Without options the last ones hold. */
  setCity(id: string | null, options?: Readonly<CityAmbienceOptions>): void {
    this.city = id;
    if (options) this.opts = { ...options };
    if (this.inst) this.inst.setCity(id, options);
    else if (id !== null) this.ensure();
  }

  /** Makes the sounds of a city ahead of its match. */
  prepare(id: string, options?: Readonly<CityAmbienceOptions>): void {
    if (!this._enabled) return;
    if (this.inst) {
      this.inst.prepare(id, options);
      return;
    }
    this.pending = { id, opts: options && { ...options } };
    this.ensure();
  }

  ensure(): void {
    if (this.loading || this.inst || !this._enabled) return;
    this.loading = true;
    this.load(this.host).then(
      (inst) => this.takeOver(inst),
      () => {
        this.loading = false; // the match goes on in silence; the next city tries again
      },
    );
  }

  private takeOver(inst: CityAmbience): void {
    this.inst = inst;
    this.loading = false;
    inst.enabled = this._enabled;
    inst.lowCost = this._lowCost;
    const { pending } = this;
    this.pending = null;
    if (this.city !== null) inst.setCity(this.city, this.opts);
    else if (pending) inst.prepare(pending.id, pending.opts);
  }
}
