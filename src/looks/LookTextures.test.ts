import { Texture } from 'three';
import { expect, test } from 'vitest';
import { LookTextures } from './LookTextures';

test('textures stay while somebody shows them, and are given back after', () => {
  const textures = new LookTextures();
  const disposed: string[] = [];
  const make = (name: string) => () => {
    const texture = new Texture();
    texture.addEventListener('dispose', () => disposed.push(name));
    return texture;
  };
  const sun = textures.get('ball-sun', 'map', make('sun'));
  textures.get('ball-sun', 'ghost', make('ghost'));
  textures.get('paddle-ice', 'paddle', make('ice'));
  textures.keep((owner) => owner === 'ball-sun');
  expect(disposed).toEqual(['ice']);
  expect(textures.get('ball-sun', 'map', make('another'))).toBe(sun);
  textures.keep(() => false);
  expect(disposed).toEqual(['ice', 'sun', 'ghost']);
});
