import './elements/base.css';
import {
  BoxGeometry,
  DirectionalLight,
  HemisphereLight,
  Mesh,
  MeshLambertMaterial,
  PerspectiveCamera,
  Scene,
  WebGLRenderer,
} from 'three';
import { clientConfig } from '#clientConfig';

// The first light: a bare table behind the screen layer.
const canvas = document.querySelector<HTMLCanvasElement>('#game');
if (canvas) {
  const renderer = new WebGLRenderer({ canvas, antialias: true });
  renderer.setSize(innerWidth, innerHeight);
  const scene = new Scene();
  const table = new Mesh(
    new BoxGeometry(1.525, 0.03, 2.74),
    new MeshLambertMaterial({ color: clientConfig.visuals.tableColor }),
  );
  const lamp = new DirectionalLight(0xfff1dc, 2);
  lamp.position.set(1, 3, 1);
  scene.add(table, lamp, new HemisphereLight(0xffffff, 0x5a3a24, 1));
  const camera = new PerspectiveCamera(clientConfig.camera.fov, innerWidth / innerHeight);
  camera.position.set(0, clientConfig.camera.height, clientConfig.camera.distance);
  camera.lookAt(0, 0, 0);
  renderer.setAnimationLoop(() => renderer.render(scene, camera));
  document.getElementById('boot')?.remove();
}
