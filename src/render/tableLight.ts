/** Measures how well every ball stands out against the brightest parts of the table top. */
import { type Camera, Color, MeshBasicMaterial, type Object3D, type Scene, type WebGLRenderer } from 'three';
import { builtInBallStyles } from '#paint/builtInStyles';
import { colourLuminance, srgbByteToLinear } from '#paint/colours';
import type { ClassicTable } from './classicTable';
import { readPixels } from './readPixels';

interface TableLight {
  /**
   * Counts only the pixels that came out other than black.
   */
  pixels: number;
  max: number; // relative luminance, as the next three
  p999: number;
  p99: number;
  median: number;
  contrastMax: number; // of the darkest ball against `max`
  contrastP999: number;
}

const darkestBall = () =>
  Math.min(...Object.values(builtInBallStyles).map(({ color }) => colourLuminance(color)));

export function measureTableLight(
  renderer: WebGLRenderer,
  scene: Scene,
  camera: Camera,
  table: ClassicTable,
): TableLight {
  const luminances = drawTableAlone(renderer, scene, camera, table);
  // Of 10,000 sorted values `at(0.999)` takes index 9990, while `at(1)` would run one past the end
  // and is held to the last. With no values the index is −1 and the result 0.
  const at = (share: number) =>
    luminances[Math.min(luminances.length - 1, Math.floor(share * luminances.length))] ?? 0;
  const max = at(1);
  const p999 = at(0.999);
  // The 0.05 on both sides is the flare term of the WCAG contrast ratio: a ball of luminance 0.4
  // on a table of 0.1 gives 0.45 / 0.15 = 3.
  const ball = darkestBall() + 0.05;
  return {
    pixels: luminances.length,
    max,
    p999,
    p99: at(0.99),
    median: at(0.5),
    contrastMax: ball / (max + 0.05),
    contrastP999: ball / (p999 + 0.05),
  };
}

/**
 * The sorted luminances of the table top alone, without its lines. What a look lays over the top counts with it, and
 * says so in its `userData.tableOverlay`.
 */
function drawTableAlone(
  renderer: WebGLRenderer,
  scene: Scene,
  camera: Camera,
  { slab, topMaterial }: ClassicTable,
): Float64Array {
  const { background } = scene;
  const { material } = slab;
  const clearColour = renderer.getClearColor(new Color());
  const clearAlpha = renderer.getClearAlpha();
  const unseen = new MeshBasicMaterial({ visible: false });
  // Remembers just the children that were visible, so that restoring them does not reveal others.
  // Only direct children of the scene are looked at.
  const hidden = scene.children.filter(
    (child: Object3D) => child.visible && child !== slab && child.userData.tableOverlay !== true,
  );
  const lines = topMaterial.userData.tableUniforms.uNoLines;
  try {
    for (const child of hidden) child.visible = false;
    // The array keeps its length and order, because the slab's face groups pick their material by
    // index.
    slab.material = material.map((each) => (each === topMaterial ? each : unseen));
    // With no background the renderer clears to the black set below, which `sortedLuminances`
    // takes for empty.
    scene.background = null;
    renderer.setClearColor(0x000000, 1);
    lines.value = 1;
    renderer.render(scene, camera);
    const { width, height } = renderer.domElement;
    return sortedLuminances(readPixels(renderer, 0, 0, width, height));
  } finally {
    for (const child of hidden) child.visible = true;
    slab.material = material;
    scene.background = background;
    renderer.setClearColor(clearColour, clearAlpha);
    lines.value = 0;
    unseen.dispose();
  }
}

function sortedLuminances(pixels: Uint8Array): Float64Array {
  const found: number[] = [];
  for (let i = 0; i < pixels.length; i += 4) {
    const [r, g, b] = [pixels[i], pixels[i + 1], pixels[i + 2]];
    if (r + g + b === 0) continue;
    found.push(0.2126 * srgbByteToLinear(r) + 0.7152 * srgbByteToLinear(g) + 0.0722 * srgbByteToLinear(b));
  }
  // A typed array sorts by number, where a plain array would sort its values as text.
  return Float64Array.from(found).sort();
}
