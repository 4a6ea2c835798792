/** An audio graph for tests: it makes no sound, but tells what would sound, and its clock goes when the test says so. */

class FakeParam {
  value = 0;

  /**
   * Takes effect at once, whatever time the caller passes, so a test can read the first value of a
   * glide from `value` straight away.
   */
  setValueAtTime(value: number): void {
    this.value = value;
  }

  /**
   * Ramps leave `value` alone: after a glide from 0.5 to 0.0001 it still reads 0.5.
   */
  exponentialRampToValueAtTime(): void {}

  linearRampToValueAtTime(): void {}

  setTargetAtTime(): void {}

  cancelAndHoldAtTime(): void {}
}

/**
 * One class stands for every kind of node, so each has all the params and `kind` alone tells them
 * apart.
 */
class FakeNode extends EventTarget {
  readonly gain = new FakeParam();
  readonly frequency = new FakeParam();
  readonly playbackRate = new FakeParam();
  readonly delayTime = new FakeParam();
  readonly offset = new FakeParam();
  readonly Q = new FakeParam();
  type = '';
  endsAt = Number.POSITIVE_INFINITY;
  next: FakeNode | null = null;

  /**
   * Sources share the graph's `sounding` list through `started`; other nodes get a list of their
   * own.
   */
  constructor(
    readonly kind: string,
    private readonly started: FakeNode[] = [],
  ) {
    super();
  }

  connect<Target>(target: Target): Target {
    // Only the latest node is remembered, and a param as target is ignored, so `road` follows a
    // single line.
    if (target instanceof FakeNode) this.next = target;
    return target;
  }

  disconnect(): void {}

  start(): void {
    this.started.push(this);
  }

  stop(time: number): void {
    this.endsAt = time;
  }

  /** The nodes from here to the output. */
  road(): FakeNode[] {
    return [this, ...(this.next?.road() ?? [])];
  }
}

export class FakeGraph {
  state: AudioContextState = 'running';
  readonly sampleRate = 48_000;
  readonly destination = new FakeNode('output');
  currentTime = 0;
  sounding: FakeNode[] = [];

  createGain = () => new FakeNode('gain');
  createBiquadFilter = () => new FakeNode('filter');
  createDelay = () => new FakeNode('delay');
  createOscillator = () => new FakeNode('tone', this.sounding);
  createConstantSource = () => new FakeNode('constant', this.sounding);
  createBufferSource = () => new FakeNode('buffer', this.sounding);

  createBuffer(_channels: number, length: number, rate: number) {
    const samples = new Float32Array(length);
    return {
      duration: length / rate,
      sampleRate: rate,
      getChannelData: () => samples,
      copyToChannel: (source: Float32Array) => samples.set(source),
    };
  }

  async decodeAudioData(bytes: ArrayBuffer) {
    const buffer = this.createBuffer(1, 4800, this.sampleRate);
    // The first byte sets the level of the whole buffer: 50 gives 4800 samples of 0.5, by which a
    // test can tell decoded files apart.
    buffer.getChannelData().fill(new Uint8Array(bytes)[0] / 100);
    return buffer;
  }

  async resume(): Promise<void> {}

  async suspend(): Promise<void> {}

  /** Lets time pass, and ends what was to end. */
  passTo(time: number): void {
    this.currentTime = time;
    // The clock is already set and the ended nodes are gathered in a list of their own, so an
    // `ended` handler sees the new time and may start further sounds without upsetting the loop.
    const ended = this.sounding.filter(({ endsAt }) => endsAt <= time);
    for (const node of ended) {
      this.sounding.splice(this.sounding.indexOf(node), 1);
      node.dispatchEvent(new Event('ended'));
    }
  }
}
