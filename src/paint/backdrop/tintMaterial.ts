import { Color, type Material } from 'three';
import type { LinearColour } from '#paint/colours';

const ownColours = new WeakMap<Material, Color>(); // as they were before the first tint

/** Multiplies the materials' own colours; null gives them back. Tints don't add up. */
export function tintMaterial(materials: Material | readonly Material[], tint: LinearColour | null): void {
  for (const material of [materials].flat()) {
    if (!('color' in material && material.color instanceof Color)) continue;
    let own = ownColours.get(material);
    if (!own) {
      own = material.color.clone();
      ownColours.set(material, own);
    }
    material.color.copy(own);
    if (tint) material.color.multiply(new Color(...tint));
  }
}
