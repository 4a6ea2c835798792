/**
 * What stands under the table top.
 *
 * A frame that the player picks is built and its shaders compiled out of sight; only then does it replace the old one.
 * In the lit room it gets lit materials, and once that room is there to stay, a picture. The picture is uploaded in a
 * quiet frame and needs no new shader, because the lit materials begin with a white one.
 */
import {
  type BufferGeometry,
  type Camera,
  DataTexture,
  Group,
  Mesh,
  MeshBasicMaterial,
  type MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  type Object3D,
  type Scene,
  SRGBColorSpace,
  type Texture,
  type WebGLRenderer,
} from 'three';
import { normalizeTableFrame, type TableFrameId } from '#view/tableFrames';
import type { TableDims } from './bakedSolids';
import futuristicPicture from './frames/futuristic_basecolor.webp';
import metalPicture from './frames/metal_basecolor.webp';
import woodPicture from './frames/wood_basecolor.webp';
import { buildFrameStyleGeometry, type TableFoot, tableFrameFeet } from './tableFrameGeometry';
import { type BuiltFrameId, type TableFrameStyle, tableFrameStyles } from './tableFrameStyles';

/** What the lit room does for the table that stands in it. */
export interface LitRoomApi {
  readonly anisotropy: number;
  material(params: MeshStandardMaterialParameters): MeshStandardMaterial;
  loadMap(url: string): Promise<Texture>;
  feet(feet: readonly TableFoot[]): void; // moves the table's contact shadow
}

export interface TableFramesTargets {
  scene: Scene;
  renderer: Pick<WebGLRenderer, 'compile' | 'compileAsync' | 'initTexture'> & {
    extensions: { has(name: string): boolean };
  };
  camera: Camera;
  dims: TableDims;
  thick: number; // of the slab
  classic: { apron: Object3D; frame: Object3D };
}

type FrameMesh = Mesh<BufferGeometry, MeshBasicMaterial | MeshStandardMaterial>;
type Pair<T> = readonly [apron: T, frame: T];

interface BuiltFrame {
  readonly id: BuiltFrameId;
  readonly group: Group;
  readonly meshes: Pair<FrameMesh>;
  readonly unlit: Pair<MeshBasicMaterial>;
  readonly seams: Mesh<BufferGeometry, MeshBasicMaterial> | null;
  lit: Pair<MeshStandardMaterial> | null;
  map: Texture | null;
  mapAsked: boolean;
}

const pictures: Readonly<Record<BuiltFrameId, string>> = {
  wood: woodPicture,
  metal: metalPicture,
  futuristic: futuristicPicture,
};

const white = new DataTexture(new Uint8Array([255, 255, 255, 255]), 1, 1);
white.colorSpace = SRGBColorSpace;
white.needsUpdate = true;

function litFrameParams(
  color: number,
  { roughness, metalness }: TableFrameStyle,
): MeshStandardMaterialParameters {
  return { map: white, color, roughness, metalness };
}

/** For the lit room, which compiles its shaders ahead: all lit frames share this one's. */
export function makeLitFrameMaterial(room: Pick<LitRoomApi, 'material'>): MeshStandardMaterial {
  return room.material(litFrameParams(0xffffff, tableFrameStyles.wood));
}

export class TableFrames {
  private built: BuiltFrame | null = null; // none: the classic frame shows
  private room: LitRoomApi | null = null;
  private texturesOk = false;
  private wanted: TableFrameId = 'classic';
  private token = 0; // of the latest choice
  private pendingMap: { frame: BuiltFrame; texture: Texture } | null = null;
  private drawn = false; // a frame of the game has been seen

  constructor(private readonly targets: TableFramesTargets) {}

  get id(): TableFrameId {
    return this.built?.id ?? 'classic';
  }

  get textured(): boolean {
    return this.built?.map != null;
  }

  get feet(): TableFoot[] {
    return tableFrameFeet(this.id, this.targets.dims);
  }

  select(choice: string): void {
    const id = normalizeTableFrame(choice);
    if (id === this.wanted) return;
    this.wanted = id;
    const token = ++this.token;
    if (id === 'classic') {
      this.swap(null);
      return;
    }
    const frame = this.build(id);
    if (!this.drawn) {
      this.swap(frame);
      return;
    }
    void this.compile(frame.group).then(() => {
      if (token === this.token) this.swap(frame);
      else this.dispose(frame);
    });
  }

  /** A shader that fails here fails again, and is reported, when it is drawn. */
  private async compile(group: Group): Promise<void> {
    const { renderer, camera, scene } = this.targets;
    try {
      if (renderer.extensions.has('KHR_parallel_shader_compile'))
        await renderer.compileAsync(group, camera, scene);
      else renderer.compile(group, camera, scene);
    } catch {}
  }

  /** The lit room hands itself over when it appears, and takes itself back with null. */
  setRoom(room: LitRoomApi | null): void {
    this.room = room;
    if (!room) this.texturesOk = false;
    if (this.built) this.applyMode(this.built);
  }

  /** The lit room stays: its pictures are worth loading. */
  allowTextures(): void {
    this.texturesOk = true;
    if (this.built) this.loadMap(this.built);
  }

  /** After every drawn frame. */
  frame(quiet: boolean): void {
    this.drawn = true;
    if (!quiet || !this.pendingMap) return;
    const { frame, texture } = this.pendingMap;
    this.pendingMap = null;
    if (frame !== this.built || !frame.lit || !this.room) {
      texture.dispose();
      return;
    }
    texture.anisotropy = this.room.anisotropy;
    this.targets.renderer.initTexture(texture);
    frame.map = texture;
    for (const material of frame.lit) {
      material.map = texture;
      material.color.set(0xffffff);
    }
  }

  private build(id: BuiltFrameId): BuiltFrame {
    const { dims, thick } = this.targets;
    const { apronHex, frameHex, emissiveHex } = tableFrameStyles[id];
    const { apron, frame, emissive } = buildFrameStyleGeometry(id, dims, thick);
    const unlit = [
      new MeshBasicMaterial({ color: apronHex, vertexColors: true }),
      new MeshBasicMaterial({ color: frameHex, vertexColors: true }),
    ] as const;
    const meshes: Pair<FrameMesh> = [new Mesh(apron, unlit[0]), new Mesh(frame, unlit[1])];
    const seams =
      emissive && emissiveHex !== null
        ? new Mesh(emissive, new MeshBasicMaterial({ color: emissiveHex }))
        : null;
    const group = new Group();
    group.name = `table-frame-${id}`;
    group.add(...meshes);
    if (seams) group.add(seams);
    const built: BuiltFrame = { id, group, meshes, unlit, seams, lit: null, map: null, mapAsked: false };
    this.applyMode(built);
    return built;
  }

  /** Lit materials in the lit room, unlit ones in the plain room. */
  private applyMode(frame: BuiltFrame): void {
    const { room } = this;
    if (!room) {
      putOn(frame, frame.unlit);
      dropLight(frame);
      return;
    }
    if (!frame.lit) {
      const style = tableFrameStyles[frame.id];
      frame.lit = [
        room.material(litFrameParams(style.apronHex, style)),
        room.material(litFrameParams(style.frameHex, style)),
      ];
    }
    putOn(frame, frame.lit);
    this.loadMap(frame);
  }

  private loadMap(frame: BuiltFrame): void {
    if (!this.room || !this.texturesOk || frame !== this.built || frame.mapAsked) return;
    frame.mapAsked = true;
    this.room.loadMap(pictures[frame.id]).then(
      (texture) => {
        if (frame !== this.built || !this.room || !frame.lit) {
          texture.dispose();
          return;
        }
        this.pendingMap?.texture.dispose();
        this.pendingMap = { frame, texture };
      },
      () => {}, // the frame keeps its plain colours
    );
  }

  private swap(next: BuiltFrame | null): void {
    const { classic, scene } = this.targets;
    if (this.built) this.dispose(this.built);
    this.built = next;
    classic.apron.visible = next === null;
    classic.frame.visible = next === null;
    if (next) {
      scene.add(next.group);
      this.applyMode(next);
    }
    this.room?.feet(this.feet);
  }

  private dispose(frame: BuiltFrame): void {
    if (this.pendingMap?.frame === frame) {
      this.pendingMap.texture.dispose();
      this.pendingMap = null;
    }
    frame.group.removeFromParent();
    for (const mesh of frame.meshes) mesh.geometry.dispose();
    for (const material of frame.unlit) material.dispose();
    frame.seams?.geometry.dispose();
    frame.seams?.material.dispose();
    dropLight(frame);
  }
}

function putOn({ meshes }: BuiltFrame, materials: Pair<MeshBasicMaterial | MeshStandardMaterial>): void {
  meshes[0].material = materials[0];
  meshes[1].material = materials[1];
}

function dropLight(frame: BuiltFrame): void {
  for (const material of frame.lit ?? []) material.dispose();
  frame.map?.dispose();
  frame.lit = null;
  frame.map = null;
  frame.mapAsked = false;
}
