import {
  BoxGeometry,
  type BufferGeometry,
  DoubleSide,
  type Material,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  type Scene,
  type Texture,
  type Vector3,
} from 'three';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import { netMeshTexture } from '#paint/arenaTextures';
import { buildNetPostGeometry } from './tableGeometry';

const { table, net } = basePhysicsConfig;
const tapeHeight = 0.015;
const cordsHeight = net.height - tapeHeight;
const pieces = 160; // along the net: a ripple bends it smoothly

/** Where along the net the ball touched it, how far the net swings there, and how wide the bulge is. */
type NetSwing = { value: Vector3 };

export interface TableNet {
  cords: Mesh<PlaneGeometry, MeshBasicMaterial>;
  tape: Mesh<BoxGeometry, MeshBasicMaterial>;
  posts: Mesh<BufferGeometry, Material>[];
  texture: Texture;
}

export function buildNet(scene: Scene, swing: NetSwing): TableNet {
  const width = table.width + 2 * net.overhang;
  const texture = netMeshTexture();
  const cords = new Mesh(
    new PlaneGeometry(width, cordsHeight, pieces, 1),
    new MeshBasicMaterial({
      map: texture,
      transparent: true,
      side: DoubleSide,
      forceSinglePass: true, // else the renderer looks up the shader anew for each side, every frame
      depthWrite: false,
    }),
  );
  cords.position.y = table.height + cordsHeight / 2;
  wobble(cords.material, 'yn', swing);

  const tape = new Mesh(
    new BoxGeometry(width, tapeHeight, 0.006, pieces, 1, 1),
    new MeshBasicMaterial({ color: 0xf5f5f5 }),
  );
  tape.position.y = table.height + net.height - tapeHeight / 2;
  wobble(tape.material, 'top', swing);

  const steel = new MeshBasicMaterial({ color: 0x2a2a2a, vertexColors: true });
  const posts = ([-1, 1] as const).map((side) => {
    const post = new Mesh(buildNetPostGeometry(side, net.height, net.overhang, table.thickness), steel);
    post.position.set((side * width) / 2, table.height + net.height / 2, 0);
    return post;
  });
  scene.add(cords, tape, ...posts);
  return { cords, tape, posts, texture };
}

/** The cords hang from the tape: they swing less toward the table. */
const shareOfSwing = {
  yn: `0.35 + 0.65 * clamp(position.y / ${cordsHeight.toFixed(4)} + 0.5, 0.0, 1.0)`,
  top: '1.0',
};

/** Lets the net sway where the ball touched it. */
function wobble(material: Material, part: keyof typeof shareOfSwing, swing: NetSwing): void {
  material.onBeforeCompile = (shader) => {
    shader.uniforms.uNetSwing = swing;
    shader.vertexShader = `uniform vec3 uNetSwing;\n${shader.vertexShader}`.replace(
      '#include <begin_vertex>',
      `#include <begin_vertex>
      float swingAt = (position.x - uNetSwing.x) / uNetSwing.z;
      float swingShare = ${shareOfSwing[part]};
      float swing = uNetSwing.y * exp(-swingAt * swingAt) * swingShare;
      transformed.z += swing;
      transformed.y += 0.7 * swing * swingShare;`,
    );
  };
  material.customProgramCacheKey = () => `net-wobble-${part}`;
}
