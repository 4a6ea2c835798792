/** What ball trails are drawn with. `tools/paintLooks.ts` paints the pictures and says how each is read. */
import inkDroplet from './trails/ink-droplet.webp';
import inkSplat from './trails/ink-splat.webp';
import mote from './trails/mote.webp?inline';
import silk from './trails/silk.webp?inline';
import soapPop from './trails/soap-pop.webp';
import soapShell from './trails/soap-shell.webp';
import sonarRing from './trails/sonar-ring.webp';
import swoosh from './trails/swoosh.webp';
import toon from './trails/toon.webp';

/** Addresses; silk and mote come with the code. */
export const trailPictures = {
  sonarRing,
  inkDroplet,
  inkSplat,
  soapShell,
  soapPop,
  toon,
  swoosh,
  silk,
  mote,
} as const;
