/** How a paddle is painted: by its look, by the nation of an opponent of the World Tour, by its rubber. */
import type { Texture } from 'three';
import { clientConfig } from '#clientConfig';
import type { RubberKind } from '#core/match/matchRules';
import type { TourPaddleSpec } from '#core/tour/tourTypes';
import { builtInPaddleStyles } from '#paint/builtInStyles';
import { lookSeed, type PaddleStyle, resolvePaddleStyle } from '#paint/lookStyles';
import {
  designNationPaddle,
  designTourLookPaddle,
  type NationPaddleDesign,
  paddleDesignKey,
} from '#paint/opponentStyling';
import { nationPaddleTexture, paddleTexture, patternedPaddleTexture } from '#paint/paddlePainter';
import { imagePaddleTexture } from '#paint/paddlePictures';
import { paddlePictureFx } from './pictureFx/pictureFxSpecs';

export interface PaddleFace {
  readonly owner: string; // of the texture; the same for the same face
  readonly look: string | null; // whose effects go with it
  readonly aura: number | null; // colour
  paint(): Texture;
}

const classic = builtInPaddleStyles['paddle-classic'];
const { rubberColor, handleColor } = clientConfig.visuals;

/** Null for the arena's own paddle. */
export function paddleFace(id: string, tour: TourPaddleSpec | null, rubber: RubberKind): PaddleFace | null {
  if (tour?.kind === 'nation') return nationFace(designNationPaddle(tour.country, tour.colors), rubber);
  const look = tour ? tour.id : id;
  const style = resolvePaddleStyle(look);
  if (style !== classic) return lookFace(look, style, rubber);
  if (tour) return nationFace(designTourLookPaddle(look), rubber); // not in this catalogue
  if (rubber === 'inverted') return null;
  const spec = { rubber: rubberColor, handle: handleColor, seed: 1, surface: rubber };
  return {
    owner: withRubber('paddle-classic', rubber),
    look: null,
    aura: null,
    paint: () => paddleTexture(spec),
  };
}

function lookFace(id: string, style: PaddleStyle, rubber: RubberKind): PaddleFace {
  const isPicture = style.pattern === 'image';
  return {
    owner: withRubber(id, rubber),
    look: id,
    aura: style.aura ?? null,
    paint: () =>
      isPicture
        ? imagePaddleTexture(id, style, rubber, paddlePictureFx(id)?.fx === 'outline')
        : patternedPaddleTexture(style, lookSeed(id), rubber),
  };
}

function nationFace(design: NationPaddleDesign, rubber: RubberKind): PaddleFace {
  return {
    owner: withRubber(paddleDesignKey(design), rubber),
    look: null,
    aura: null,
    paint: () => nationPaddleTexture(design, rubber),
  };
}

const withRubber = (key: string, rubber: RubberKind) => (rubber === 'inverted' ? key : `${key}@${rubber}`);

/** The look that a texture's owner stands for. */
export const lookOfOwner = (owner: string) => owner.split('@', 1)[0];
