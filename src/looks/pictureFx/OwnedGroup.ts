import { Group, type Scene } from 'three';

interface Disposable {
  dispose(): void;
}

/** The parts of an effect in the scene, and all that is given back with them. */
export class OwnedGroup {
  readonly root = new Group();
  private owned: Disposable[] = [];

  constructor(scene: Scene, name: string) {
    this.root.name = name;
    scene.add(this.root);
  }

  own<T extends Disposable>(thing: T): T {
    this.owned.push(thing);
    return thing;
  }

  dispose(): void {
    for (const thing of this.owned) thing.dispose();
    this.owned = [];
    this.root.removeFromParent();
  }
}
