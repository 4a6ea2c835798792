/** The pictures of what is in the air: white, 64 px wide, to be tinted. */
import type { Texture } from 'three';
import {
  aboutPoint,
  fillDisc,
  linearGradient,
  makeCanvas,
  radialGradient,
  spriteCanvasTexture,
} from '#paint/canvas';
import { white } from '#paint/colours';

const size = 64;
const half = size / 2;

type Painter = (context: CanvasRenderingContext2D) => void;

export function weatherTexture(sprite: WeatherSprite): Texture {
  return spriteCanvasTexture(() => {
    const { canvas, context } = makeCanvas(size, size);
    context.fillStyle = white(0.004); // clear, but not black: edges are mixed from it
    context.fillRect(0, 0, size, size);
    context.fillStyle = white(1);
    context.strokeStyle = white(1);
    context.lineCap = 'round';
    painters[sprite](context);
    return canvas;
  });
}

const grey = (level: number) => `rgb(${level},${level},${level})`;

const painters = {
  dot(context) {
    context.fillStyle = radialGradient(
      context,
      [half, half, 0, half, half, 31],
      [
        [0, white(1)],
        [0.25, white(0.85)],
        [0.6, white(0.25)],
        [1, white(0)],
      ],
    );
    context.fillRect(0, 0, size, size);
  },

  flake(context) {
    context.lineWidth = 3.2;
    for (let arm = 0; arm < 6; arm++) {
      aboutPoint(context, half, half, (arm * Math.PI) / 3, () => {
        context.beginPath();
        context.moveTo(0, 0);
        context.lineTo(27, 0);
        for (const [at, length] of [
          [12, 8],
          [19, 6],
        ]) {
          const out = at + length * Math.cos(0.75);
          const aside = length * Math.sin(0.75);
          context.moveTo(out, -aside);
          context.lineTo(at, 0);
          context.lineTo(out, aside);
        }
        context.stroke();
      });
    }
    fillDisc(context, half, half, 4);
  },

  streak(context) {
    context.strokeStyle = linearGradient(
      context,
      [0, 4, 0, 60],
      [
        [0, white(0)],
        [1, white(1)],
      ],
    );
    context.lineWidth = 5;
    context.beginPath();
    context.moveTo(half, 4);
    context.lineTo(half, 60);
    context.stroke();
  },

  petal(context) {
    context.fillStyle = radialGradient(
      context,
      [half, 14, 2, half, 30, 30],
      [
        [0, grey(225)],
        [1, white(1)],
      ],
    );
    context.beginPath();
    context.moveTo(half, 6);
    context.bezierCurveTo(50, 14, 58, 40, 42, 55);
    context.quadraticCurveTo(36, 57, half, 50);
    context.quadraticCurveTo(28, 57, 22, 55);
    context.bezierCurveTo(6, 40, 14, 14, half, 6);
    context.fill();
  },

  leaf(context) {
    context.beginPath();
    context.moveTo(half, 5);
    context.bezierCurveTo(54, 20, 52, 42, half, 54);
    context.bezierCurveTo(12, 42, 10, 20, half, 5);
    context.fill();
    context.strokeStyle = grey(150);
    context.lineWidth = 2;
    context.beginPath();
    context.moveTo(half, 9);
    context.lineTo(half, 60);
    for (const y of [22, 32, 42]) {
      context.moveTo(half - 11, y - 7);
      context.lineTo(half, y);
      context.lineTo(half + 11, y - 7);
    }
    context.stroke();
  },

  bat(context) {
    context.beginPath();
    context.moveTo(half, 24);
    for (const side of [1, -1]) {
      const x = (out: number) => half + side * out;
      const wing = new Path2D();
      wing.moveTo(half, 22);
      wing.lineTo(x(2), 21);
      wing.lineTo(x(5), 13); // ear
      wing.lineTo(x(6), 24);
      wing.quadraticCurveTo(x(13), 27, x(16), 16);
      wing.quadraticCurveTo(x(26), 18, x(29), 36);
      wing.quadraticCurveTo(x(23), 31, x(19), 38);
      wing.quadraticCurveTo(x(13), 33, x(9), 41);
      wing.quadraticCurveTo(x(5), 39, half, 50);
      context.fill(wing);
    }
  },

  ring(context) {
    context.fillStyle = white(0.1);
    fillDisc(context, half, half, 26);
    context.strokeStyle = white(0.85);
    context.lineWidth = 3;
    context.stroke();
    context.strokeStyle = white(1);
    context.lineWidth = 4;
    context.beginPath();
    context.arc(half, half, 18, 1.1 * Math.PI, 1.4 * Math.PI);
    context.stroke();
  },

  rect(context) {
    context.fillRect(19, 10, 26, 44);
  },

  star(context) {
    context.fillStyle = radialGradient(
      context,
      [half, half, 0, half, half, 14],
      [
        [0, white(0.9)],
        [1, white(0)],
      ],
    );
    context.fillRect(half - 14, half - 14, 28, 28);
    context.fillStyle = white(1);
    context.beginPath();
    for (let point = 0; point < 8; point++) {
      const reach = point % 2 === 0 ? 29 : 4;
      const angle = (point * Math.PI) / 4;
      context.lineTo(half + reach * Math.sin(angle), half - reach * Math.cos(angle));
    }
    context.fill();
  },

  lantern(context) {
    context.strokeStyle = grey(170);
    context.lineWidth = 1.5;
    context.beginPath();
    context.moveTo(half, 1);
    context.lineTo(half, 14);
    context.moveTo(half, 54);
    context.lineTo(half, 62);
    context.stroke();
    context.fillStyle = radialGradient(
      context,
      [half, 34, 2, half, 34, 18],
      [
        [0, white(1)],
        [1, grey(205)],
      ],
    );
    context.beginPath();
    context.ellipse(half, 34, 17, 18, 0, 0, 2 * Math.PI);
    context.fill();
    context.strokeStyle = grey(175);
    context.lineWidth = 1.2;
    for (const radius of [6, 12]) {
      context.beginPath();
      context.ellipse(half, 34, radius, 18, 0, 0, 2 * Math.PI);
      context.stroke();
    }
    context.fillStyle = grey(120);
    context.fillRect(23, 14, 18, 4);
    context.fillRect(25, 51, 14, 4);
  },
} satisfies Record<string, Painter>;

export type WeatherSprite = keyof typeof painters;
