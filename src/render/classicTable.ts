/*
 * Builds the classic table from the physics measures, so that the picture matches the table the
 * ball bounces on. The slab, apron and frame go into the scene, and the last two are also handed
 * to TableFrames, which hides them while another frame stands there. The caller gets the parts it
 * may still want to change.
 */
import {
  type BufferGeometry,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type PerspectiveCamera,
  type Scene,
  type Texture,
  type WebGLRenderer,
} from 'three';
import { clientConfig } from '#clientConfig';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import { tableSurfaceTexture } from '#paint/arenaTextures';
import { TableFrames } from './TableFrames';
import { buildApronGeometry, buildClassicFrameGeometry, buildTableSlab } from './tableGeometry';
import { makeTableTopMaterial } from './tableTopMaterial';

export interface ClassicTable {
  slab: Mesh<BufferGeometry, Material[]>;
  topMaterial: MeshBasicMaterial;
  texture: Texture; // of the classic top
  apronMaterial: MeshBasicMaterial;
  frame: Mesh<BufferGeometry, Material>;
  frames: TableFrames;
}

export function buildClassicTable(
  scene: Scene,
  renderer: WebGLRenderer,
  camera: PerspectiveCamera,
): ClassicTable {
  const { width, length, height, thickness } = basePhysicsConfig.table;
  const { tableColor, tableEdgeColor } = clientConfig.visuals;
  const dims = { width, length, top: height };

  const texture = tableSurfaceTexture(tableColor, tableEdgeColor, width, length);
  const topMaterial = makeTableTopMaterial(texture, dims);
  const sides = new MeshBasicMaterial({ color: 0xe4e4e4, vertexColors: true });
  // One material for each face group. Three's box order is +x, -x, +y, -y, +z, -z, so the third
  // entry is the top.
  const slab = new Mesh(buildTableSlab(dims, thickness), [sides, sides, topMaterial, sides, sides, sides]);
  // Puts the slab's middle half a thickness below the playing surface: for a height of 0.76 and a
  // thickness of 0.03 that is 0.745.
  slab.position.y = height - thickness / 2;

  const apronMaterial = new MeshBasicMaterial({ color: 0x8a8a8a, vertexColors: true });
  const apron = new Mesh(buildApronGeometry(dims, thickness), apronMaterial);
  const frameMaterial = new MeshBasicMaterial({ color: 0x1b1b1d, vertexColors: true });
  const frame = new Mesh(buildClassicFrameGeometry(dims, thickness), frameMaterial);
  // TableFrames only switches the visibility of the apron and the frame, so they have to be added
  // here.
  scene.add(slab, apron, frame);

  const frames = new TableFrames({
    scene,
    renderer,
    camera,
    dims,
    thick: thickness,
    classic: { apron, frame },
  });
  return { slab, topMaterial, texture, apronMaterial, frame, frames };
}
