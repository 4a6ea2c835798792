/** Chance in looks: nothing depends on it but the picture. */
import { Rng } from '#core/maths/Rng';

export const chance = new Rng(12345);
export const anyTurn = () => chance.range(0, 2 * Math.PI);
