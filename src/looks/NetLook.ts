import { Color, type Material, type Texture } from 'three';
import { netPictureFx } from '#core/catalogue/lookTypes';
import { netMeshTexture } from '#paint/arenaTextures';
import { isPictureNet, resolveNetStyle } from '#paint/lookStyles';
import { netPictureTexture } from '#paint/pictureTextures';
import type { LooksTargets } from '#view/sceneLooks';
import type { LookTextures } from './LookTextures';
import { NetFx } from './NetFx';

export class NetLook {
  private readonly fx: NetFx;
  private posts: number | null = null; // colour; null for the arena's own
  private paintedPost: unknown = null;

  constructor(
    private readonly targets: LooksTargets,
    private readonly textures: LookTextures,
  ) {
    this.fx = new NetFx({ cords: targets.netCords, tape: targets.netTape });
  }

  /** `isStill`: a device that can't afford it lets no ripple run. */
  wear(id: string, isStill: boolean): void {
    const { targets, textures } = this;
    const style = resolveNetStyle(id);
    this.posts = style.posts ?? null;
    this.paintPosts();
    if (isPictureNet(style)) {
      const { picture, accent } = style;
      const texture = (part: 'mesh' | 'tape') =>
        textures.get(id, part, () => netPictureTexture(picture[part], part, accent));
      this.hang(texture('mesh'), texture('tape'), 0xffffff);
      const fx = netPictureFx.find((name) => name === style.fx) ?? 'none';
      this.fx.set(isStill && fx === 'ripple' ? 'none' : fx, accent);
      return;
    }
    const { weave, cords, tape } = style;
    const mesh =
      weave === 'square' ? targets.classic.net : textures.get(id, 'mesh', () => netMeshTexture(weave));
    this.hang(mesh, null, tape);
    this.fx.set(cords === 0xffffff ? 'none' : 'dyed', cords);
  }

  private hang(cords: Texture, tape: Texture | null, tapeColour: number): void {
    const { netCords, netTape } = this.targets;
    netCords.map = cords;
    if ((netTape.map === null) !== (tape === null)) netTape.needsUpdate = true;
    netTape.map = tape;
    netTape.color.set(tapeColour);
  }

  touch(x: number): void {
    this.fx.touch(x);
  }

  update(timeS: number): void {
    this.fx.update(timeS);
    if (this.targets.netPosts[0].material !== this.paintedPost) this.paintPosts(); // another room, other posts
  }

  private paintPosts(): void {
    this.paintedPost = this.targets.netPosts[0].material;
    for (const { material } of this.targets.netPosts) recolour(material, this.posts);
  }
}

const ownColours = new WeakMap<Material, Color>();

/** Null gives the material its own colour back. */
function recolour(material: Material, colour: number | null): void {
  if (!('color' in material && material.color instanceof Color)) return;
  const own = ownColours.get(material) ?? material.color.clone();
  ownColours.set(material, own);
  material.color.set(colour ?? own);
}
