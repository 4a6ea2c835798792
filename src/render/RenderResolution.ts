/**
 * How many pixels the arena draws.
 *
 * The canvas keeps its size on the page; its drawing buffer shrinks to what the graphics device is good for (the base
 * scale) and, while frames come too slowly, further by steps (the scaler).
 */
import type { WebGLRenderer } from 'three';
import { clientConfig } from '#clientConfig';
import { graphicsFlags } from '#device/graphicsFlags';
import { loadSettings } from '#device/playerSettings';
import type {
  ContextPolicy,
  FrameStats,
  GpuClass,
  GraphicsProfile,
  RenderScaleInfo,
  ResolutionMode,
} from '#view/graphicsDiagnostics';
import { RenderScaler } from './RenderScaler';
import type { RoomUpgrade } from './RoomUpgrade';
import {
  chooseContextPolicy,
  classifyGpu,
  frameMsBucket,
  gpuClassOverride,
  isAndroidAgent,
  isAppleMobile,
  megapixelBucket,
  normalizeResolution,
  probeGraphicsDevice,
  renderBudgetScale,
  resolutionScale,
} from './renderBudget';

const { maxPixelRatio } = clientConfig.visuals;

const basePixelRatio = () => Math.min(window.devicePixelRatio || 1, maxPixelRatio);
const rounded = (value: number, digits: number) => Number(value.toFixed(digits));

/**
 * The buffer's pixel ratio is pixelRatio times base times the scaler's factor. The mode and the
 * budget give base, and slow frames move the factor. Until the first resize the canvas counts as 1
 * by 1, so resize has to come before the first frame.
 */
export class RenderResolution {
  readonly gpuClass: GpuClass;
  readonly policy: ContextPolicy;
  readonly scaler = new RenderScaler();
  readonly texturePixelRatio: number; // at start; the looks are painted for it
  cssWidth = 1;
  cssHeight = 1;

  private mode: ResolutionMode;
  private pixelRatio = basePixelRatio();
  private budget = 1; // scale that the device can afford
  private base = 1; // scale before the scaler's steps
  private stale = false; // the drawing buffer waits for a new scale

  constructor(query: URLSearchParams) {
    // A class given in the query wins, and then the device is not probed at all.
    this.gpuClass = gpuClassOverride(query) ?? classifyGpu(probeGraphicsDevice()?.gpu ?? '', isAppleMobile());
    this.mode = normalizeResolution(loadSettings().resolution);
    // The canvas has no size yet, so the larger of screen and window stands in for it. The policy
    // and the texture ratio are fixed from this estimate and do not follow later resizes.
    const width = Math.max(screen.width, window.innerWidth) * this.pixelRatio;
    const height = Math.max(screen.height, window.innerHeight) * this.pixelRatio;
    const loadScale = resolutionScale(this.mode, renderBudgetScale(this.gpuClass, width, height)).scale;
    this.policy = chooseContextPolicy({
      gpuClass: this.gpuClass,
      pixelRatio: window.devicePixelRatio || 1,
      loadScale,
      query,
      android: isAndroidAgent(),
    });
    // Takes over just the dynamic flag; base stays 1 until resize or setMode works it out.
    this.scaler.restart(resolutionScale(this.mode, 1).dynamic);
    this.texturePixelRatio = this.pixelRatio * loadScale;
  }

  private get scale(): number {
    return this.base * this.scaler.factor;
  }

  /**
   * The order matters: the budget needs the new pixel ratio, base needs the budget, and apply
   * needs base. The scaler's level survives, so a base of 0.8 at a factor of 0.85 still gives
   * 0.68.
   */
  resize(renderer: WebGLRenderer, cssWidth: number, cssHeight: number): void {
    this.cssWidth = cssWidth;
    this.cssHeight = cssHeight;
    this.pixelRatio = basePixelRatio();
    this.budget = renderBudgetScale(this.gpuClass, cssWidth * this.pixelRatio, cssHeight * this.pixelRatio);
    this.base = resolutionScale(this.mode, this.budget).scale;
    this.apply(renderer);
    // Drops frame times measured at the old size, which would distort the next judgement.
    this.scaler.reset();
  }

  /** Takes effect with the next frame. */
  setMode(value: string): void {
    const mode = normalizeResolution(value);
    // Choosing the same mode again must not restart the scaler, which would lose its level and its
    // waiting times.
    if (mode === this.mode) return;
    this.mode = mode;
    // Uses the budget of the last resize, since the size of the canvas has not changed.
    const { scale, dynamic } = resolutionScale(mode, this.budget);
    this.base = scale;
    this.scaler.restart(dynamic);
    this.stale = true;
    // The scaler is back at level 0 here, so base alone decides; apply sets the flag again from
    // the full scale.
    graphicsFlags.autoScaleLowered = mode === 'auto' && scale < 1;
  }

  /** Once a frame, before it is drawn. While `waiting`, the room may still change and nothing is judged. */
  frame(renderer: WebGLRenderer, ms: number, quiet: boolean, waiting: boolean): void {
    // A scaler step and a waiting mode change share one flag, so the buffer is resized at most
    // once here. Resizing a canvas clears it, so doing this after drawing would blank the frame.
    if (this.scaler.frame(ms, quiet, waiting)) this.stale = true;
    if (this.stale) this.apply(renderer);
  }

  private apply(renderer: WebGLRenderer): void {
    this.stale = false;
    // Leaves the size on the page alone: 1000 by 500 at pixel ratio 2 and scale 0.68 gives a
    // buffer of 1360 by 680.
    renderer.setDrawingBufferSize(this.cssWidth, this.cssHeight, this.pixelRatio * this.scale);
    graphicsFlags.autoScaleLowered = this.mode === 'auto' && this.scale < 1;
  }

  /**
   * The pixelRatio reported is the renderer's own, so after setMode it lags behind scale until the
   * next frame applies it.
   */
  info(renderer: WebGLRenderer, waiting: boolean): RenderScaleInfo {
    const { scaler } = this;
    return {
      gpuClass: this.gpuClass,
      resolution: this.mode,
      budget: this.budget,
      base: this.base,
      factor: scaler.factor,
      scale: this.scale,
      pixelRatio: renderer.getPixelRatio(),
      dynamic: scaler.enabled,
      level: scaler.level,
      downs: scaler.downs,
      downsUndone: scaler.downsUndone,
      ups: scaler.ups,
      upsUndone: scaler.upsUndone,
      trialing: scaler.trialing,
      waiting,
      meanMs: scaler.lastMeanMs,
      policy: this.policy,
    };
  }

  /**
   * Counts the canvas at full pixel ratio, before scaling: 1000 by 500 at ratio 2 is 2 megapixels.
   * The scale works on both sides, so at 0.5 a quarter of that is drawn.
   */
  private get megapixels(): string {
    return megapixelBucket(this.cssWidth * this.cssHeight * this.pixelRatio ** 2);
  }

  profile({ state, reason }: RoomUpgrade): GraphicsProfile {
    return {
      gpuClass: this.gpuClass,
      resolution: this.mode,
      renderScale: rounded(this.scale, 2),
      budgetScale: rounded(this.budget, 2),
      aa: this.policy.antialias,
      lowLatency: this.policy.lowLatency,
      room: state === 'applied' || state === 'kept' ? 'high' : 'low',
      roomReason: reason,
      frameMsBucket: frameMsBucket(this.scaler.meanMs()),
      mpBucket: this.megapixels,
      steps: this.scaler.level,
    };
  }

  /**
   * Null when no frame has come since the scaler's last reset. Otherwise it covers at most the
   * newest 512 frames, and dropped counts those longer than 25 ms.
   */
  frameStats(): FrameStats | null {
    const stats = this.scaler.frameStats();
    return (
      stats && {
        frames: stats.frames,
        avg_ms: rounded(stats.avgMs, 1),
        p95_ms: rounded(stats.p95Ms, 1),
        dropped: stats.slow,
        render_scale: rounded(this.scale, 2),
        canvas_mp: this.megapixels,
      }
    );
  }
}
