/** Collects the triangles of many small things, so that they are drawn as one mesh. Colours are linear light. */
import { BufferGeometry, Float32BufferAttribute } from 'three';
import type { LinearColour } from '#paint/colours';

/** A part of a texture, from its bottom left corner to its top right one. */
export type UvRect = readonly [left: number, bottom: number, right: number, top: number];
export type Point = readonly [x: number, y: number, z: number];

export class PropMeshBuilder {
  private readonly positions: number[] = [];
  private readonly uvs: number[] = [];
  private readonly colours: number[] = [];
  private readonly triangles: number[] = [];

  /** Gives the vertex's number. */
  vertex([x, y, z]: Point, u: number, v: number, colour: LinearColour): number {
    this.positions.push(x, y, z);
    this.uvs.push(u, v);
    this.colours.push(...colour);
    return this.positions.length / 3 - 1;
  }

  triangle(a: number, b: number, c: number): void {
    this.triangles.push(a, b, c);
  }

  /** Corners from the bottom left one, counterclockwise. */
  quad(
    corners: readonly [Point, Point, Point, Point],
    [left, bottom, right, top]: UvRect,
    colour: LinearColour,
    topColour = colour,
  ): void {
    const a = this.vertex(corners[0], left, bottom, colour);
    const b = this.vertex(corners[1], right, bottom, colour);
    const c = this.vertex(corners[2], right, top, topColour);
    const d = this.vertex(corners[3], left, top, topColour);
    this.triangle(a, b, c);
    this.triangle(a, c, d);
  }

  /** Upright, about its middle; with yaw 0 it faces +z. */
  card([x, y, z]: Point, w: number, h: number, uv: UvRect, colour: LinearColour, yaw = 0): void {
    const dx = (Math.cos(yaw) * w) / 2;
    const dz = (-Math.sin(yaw) * w) / 2;
    const [low, high] = [y - h / 2, y + h / 2];
    this.quad(
      [
        [x - dx, low, z - dz],
        [x + dx, low, z + dz],
        [x + dx, high, z + dz],
        [x - dx, high, z - dz],
      ],
      uv,
      colour,
    );
  }

  /** Null when there is nothing to draw. */
  build(): BufferGeometry | null {
    if (this.triangles.length === 0) return null;
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', new Float32BufferAttribute(this.positions, 3));
    geometry.setAttribute('uv', new Float32BufferAttribute(this.uvs, 2));
    geometry.setAttribute('color', new Float32BufferAttribute(this.colours, 3));
    geometry.setIndex(this.triangles);
    geometry.computeBoundingSphere();
    return geometry;
  }
}
