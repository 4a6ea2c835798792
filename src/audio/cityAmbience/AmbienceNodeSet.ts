/** The nodes of one rig or one bed, which sound together and are let go together. */

export interface LiveCount {
  n: number; // nodes that the ambience holds
}

export class AmbienceNodeSet {
  private readonly nodes: AudioNode[] = [];
  private readonly sources: AudioScheduledSourceNode[] = [];
  private gone = false;

  constructor(
    private readonly ctx: BaseAudioContext,
    private readonly live: LiveCount,
  ) {}

  gain(level: number): GainNode {
    const node = this.add(this.ctx.createGain());
    node.gain.value = level;
    return node;
  }

  filter(type: BiquadFilterType, hz: number, q: number): BiquadFilterNode {
    const node = this.add(this.ctx.createBiquadFilter());
    node.type = type;
    node.frequency.value = hz;
    node.Q.value = q;
    return node;
  }

  tone(type: OscillatorType, hz: number, start: number): OscillatorNode {
    const node = this.playing(this.ctx.createOscillator());
    node.type = type;
    node.frequency.value = hz;
    node.start(start);
    return node;
  }

  /** Goes round from somewhere within the buffer, so that two loops of one buffer never sound as one. */
  loop(buffer: AudioBuffer, start: number, playbackRate = 1): AudioBufferSourceNode {
    const node = this.playing(this.ctx.createBufferSource());
    node.buffer = buffer;
    node.loop = true;
    node.playbackRate.value = playbackRate;
    node.start(start, Math.random() * buffer.duration);
    return node;
  }

  add<Node extends AudioNode>(node: Node): Node {
    this.nodes.push(node);
    this.live.n++;
    return node;
  }

  playing<Source extends AudioScheduledSourceNode>(source: Source): Source {
    this.sources.push(source);
    return this.add(source);
  }

  /** Disconnects all once the sources have ended. */
  stopAt(time: number, done?: () => void): void {
    const release = () => {
      this.disconnect();
      done?.();
    };
    if (this.sources.length === 0) {
      release();
      return;
    }
    this.sources[0].addEventListener('ended', release, { once: true });
    for (const source of this.sources) {
      try {
        source.stop(time);
      } catch {
        // it was never started, and needs no end
      }
    }
  }

  disconnect(): void {
    if (this.gone) return;
    this.gone = true;
    for (const node of this.nodes) node.disconnect();
    this.live.n -= this.nodes.length;
    this.nodes.length = 0;
    this.sources.length = 0;
  }
}

/** Connects each node to the next. */
export function chain(...nodes: readonly AudioNode[]): void {
  for (let i = 1; i < nodes.length; i++) nodes[i - 1].connect(nodes[i]);
}
