/** The figures of an online match, as the engine reports them with each frame. */
export interface NetStats {
  clockOffsetMs: number;
  loss: number; // 0 to 1, of the opponent's racket packets
  remoteAgeMs: number; // of the opponent's newest pose
  interpDelayMs: number;
  maxGapMs: number; // between racket packets
  lastCorrectionM: number;
  maxCorrectionM: number;
  doubted: number; // points of the host that this side had seen otherwise
  host: boolean;
  packetsIn: number;
  packetsOut: number;
  bytesIn: number;
  bytesOut: number;
}
