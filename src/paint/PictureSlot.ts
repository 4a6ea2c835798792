/**
 * A texture whose picture comes from the network.
 *
 * The texture exists at once, with whatever stands in. Each picture is fetched, waits for its turn among the texture
 * jobs and is swapped in on a quiet frame. Disposing the texture ends it all: the fetch is aborted, a late picture is
 * released and never shown.
 */
import type { Texture } from 'three';
import { type DecodedPicture, releasePicture } from './pictureFetch';
import { type PaintSteps, type Picture, queueTextureJob } from './textureUpgrade';

/** Makes what is shown of a picture, upright, and releases the picture. */
export type FitPicture = (picture: DecodedPicture) => HTMLCanvasElement;

export class PictureSlot {
  private stage: 'open' | 'swapping' | 'disposed' = 'open';
  private readonly fetching = new AbortController();
  private waiting: Picture | null = null; // fetched, not yet on show
  private shown: Picture | null = null;
  private settle: (shown: boolean) => void = () => {};

  constructor(
    private readonly texture: Texture,
    private readonly fit: FitPicture | null = null,
  ) {
    texture.addEventListener('dispose', this.onDispose);
  }

  get disposed(): boolean {
    return this.stage === 'disposed';
  }

  /** True once the picture shows, false when the texture was disposed before; fails when the fetch does. */
  async load(fetchPicture: (signal: AbortSignal) => Promise<DecodedPicture>): Promise<boolean> {
    if (this.disposed) return false;
    let picture: DecodedPicture;
    try {
      picture = await fetchPicture(this.fetching.signal);
    } catch (error) {
      if (this.disposed) return false;
      throw error;
    }
    if (this.disposed) {
      releasePicture(picture);
      return false;
    }
    return new Promise((settle) => {
      this.settle = settle;
      this.waiting = picture;
      queueTextureJob({
        tex: this.texture,
        work: this.prepare(picture),
        flipY: this.fit !== null || !('close' in picture), // bitmaps were turned when they were decoded
        done: () => this.show(),
      });
    });
  }

  private *prepare(picture: DecodedPicture): PaintSteps<Picture> {
    if (this.fit) yield; // the cut has a slice of its own
    this.stage = 'swapping';
    const ready = this.fit ? this.fit(picture) : picture;
    this.waiting = ready;
    return ready;
  }

  private show(): void {
    releasePicture(this.shown);
    this.shown = this.waiting;
    this.waiting = null;
    this.stage = 'open';
    this.settle(true);
  }

  private readonly onDispose = (): void => {
    if (this.stage === 'swapping') return; // the job queue frees the old copy on the graphics card
    this.stage = 'disposed';
    this.fetching.abort();
    releasePicture(this.shown);
    releasePicture(this.waiting);
    this.texture.removeEventListener('dispose', this.onDispose);
    this.settle(false);
  };
}
