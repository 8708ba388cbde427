import {
  ACESFilmicToneMapping,
  Box3,
  HemisphereLight,
  MathUtils,
  type Object3D,
  PerspectiveCamera,
  PMREMGenerator,
  Scene,
  Sphere,
  Texture,
  Vector3,
  WebGLRenderer,
} from 'three';
import { OrbitControls } from 'three/examples/jsm/controls/OrbitControls.js';
import { RoomEnvironment } from 'three/examples/jsm/environments/RoomEnvironment.js';
import { type ModelFormat, modelFormatOf } from './file-rules';
import { isMesh, materialsOf, parseModel } from './model-parser';

const DEFAULT_MODEL_TINT = '#8f97a3';
const VIEW_ANGLE = 35;
const SMALLEST_RADIUS = 1e-6;
const KEY_TURN = Math.PI / 16;
const KEY_ZOOM = 0.85;

interface ModelViewerOptions {
  format?: ModelFormat;
  /** The file's name. It determines the format if `format` is missing. */
  name?: string;
  /** Colour of models without a usable material. */
  tint?: string;
  autoRotate?: boolean;
  /** Stops reading a long file. */
  signal?: AbortSignal;
  /** Called when the browser has taken back the WebGL context, as it does when a page has too many. */
  onLost?: () => void;
}

export interface ModelViewerHandle {
  reset: () => void;
  dispose: () => void;
}

function createRenderer(): WebGLRenderer {
  const renderer = new WebGLRenderer({ antialias: true, alpha: true, powerPreference: 'low-power' });
  renderer.setPixelRatio(Math.min(devicePixelRatio, 2));
  renderer.setClearColor(0x000000, 0);
  renderer.toneMapping = ACESFilmicToneMapping;
  renderer.toneMappingExposure = 0.9;
  Object.assign(renderer.domElement.style, {
    display: 'block',
    width: '100%',
    height: '100%',
    touchAction: 'none',
  });
  return renderer;
}

/** Adds even light from a neutral room. Returns a function that frees its memory. */
function lightUp(scene: Scene, renderer: WebGLRenderer): () => void {
  const generator = new PMREMGenerator(renderer);
  const room = new RoomEnvironment();
  const environment = generator.fromScene(room, 0.04);
  freeModel(room);
  scene.environment = environment.texture;
  scene.environmentIntensity = 0.75;
  scene.add(new HemisphereLight(0xffffff, 0x334455, 0.35));
  return () => {
    environment.dispose();
    generator.dispose();
  };
}

/** Moves the model to the origin and returns the radius of the sphere around it. */
function centre(model: Object3D): number {
  const box = new Box3().setFromObject(model);
  if (box.isEmpty()) return SMALLEST_RADIUS;
  model.position.sub(box.getCenter(new Vector3()));
  return Math.max(box.getBoundingSphere(new Sphere()).radius, SMALLEST_RADIUS);
}

function freeModel(root: Object3D): void {
  root.traverse((object) => {
    if (!isMesh(object)) return;
    object.geometry.dispose();
    for (const material of materialsOf(object)) {
      for (const value of Object.values(material)) if (value instanceof Texture) value.dispose();
      material.dispose();
    }
  });
}

export async function mountModelViewer(
  container: HTMLElement,
  bytes: ArrayBuffer,
  options: ModelViewerOptions,
): Promise<ModelViewerHandle> {
  const format = options.format ?? modelFormatOf(options.name ?? '');
  if (!format) throw new Error('unsupported 3D format');
  const model = await parseModel(bytes, format, options.tint ?? DEFAULT_MODEL_TINT, options.signal);

  const renderer = createRenderer();
  const canvas = renderer.domElement;
  container.append(canvas);
  const scene = new Scene();
  const freeLight = lightUp(scene, renderer);
  const radius = centre(model);
  scene.add(model);

  const camera = new PerspectiveCamera(VIEW_ANGLE, 1, radius / 100, radius * 100);
  // At this distance, the sphere around the model just fits the view. The factor adds a margin.
  const distance = (radius / Math.sin(MathUtils.degToRad(VIEW_ANGLE / 2))) * 1.05;
  const start = new Vector3(1, 0.7, 1.2).setLength(distance);
  const controls = new OrbitControls(camera, canvas);
  Object.assign(controls, {
    enableDamping: true,
    dampingFactor: 0.08,
    minDistance: radius * 0.3,
    maxDistance: radius * 12,
    enableZoom: false,
    autoRotate: options.autoRotate !== false,
    autoRotateSpeed: 1.2,
  });

  let disposed = false;
  let visible = true;
  let frame = 0;
  /** Whether the scene has changed since the last frame. An unchanged scene isn't drawn again. */
  let stale = true;
  const markStale = () => {
    stale = true;
  };
  const draw = () => {
    frame = 0;
    controls.update();
    if (stale) renderer.render(scene, camera);
    stale = false;
    schedule();
  };
  const schedule = () => {
    if (!frame && visible && !disposed) frame = requestAnimationFrame(draw);
  };
  const reset = () => {
    // Stops the damped movement that is still running, which would move the camera away from the start.
    controls.enableDamping = false;
    controls.update();
    controls.enableDamping = true;
    camera.position.copy(start);
    controls.target.set(0, 0, 0);
    controls.update();
  };
  const resize = () => {
    const [width, height] = [Math.max(container.clientWidth, 1), Math.max(container.clientHeight, 1)];
    renderer.setSize(width, height, false);
    camera.aspect = width / height;
    camera.updateProjectionMatrix();
    markStale();
  };

  const keys: Record<string, () => void> = {
    ArrowLeft: () => controls.rotateLeft(KEY_TURN),
    ArrowRight: () => controls.rotateLeft(-KEY_TURN),
    ArrowUp: () => controls.rotateUp(KEY_TURN),
    ArrowDown: () => controls.rotateUp(-KEY_TURN),
    '+': () => controls.dollyIn(KEY_ZOOM),
    '-': () => controls.dollyOut(KEY_ZOOM),
    Home: reset,
  };
  const stopRotation = () => {
    controls.autoRotate = false;
  };
  const listening = new AbortController();
  const { signal } = listening;
  controls.addEventListener('start', stopRotation);
  controls.addEventListener('change', markStale);
  // Zooms only after the pointer has moved over the model: one that scrolls under it must not take the wheel.
  const allowZoom = ({ type }: Event) => {
    controls.enableZoom = type !== 'pointerleave';
  };
  for (const type of ['pointermove', 'pointerdown', 'pointerleave']) {
    // Captured, because the controls need it before they handle a touch.
    container.addEventListener(type, allowZoom, { signal, capture: true });
  }
  canvas.addEventListener('dblclick', reset, { signal });
  canvas.addEventListener('webglcontextlost', () => options.onLost?.(), { signal });
  container.addEventListener(
    'keydown',
    (event) => {
      const act = keys[event.key];
      if (!act || event.target !== container || event.ctrlKey || event.metaKey || event.altKey) return;
      event.preventDefault();
      stopRotation();
      act();
    },
    { signal },
  );
  const sizes = new ResizeObserver(resize);
  sizes.observe(container);
  const sight = new IntersectionObserver((entries) => {
    visible = entries.at(-1)?.isIntersecting ?? true;
    schedule();
  });
  sight.observe(container);

  resize();
  reset();
  schedule();

  return {
    reset,
    dispose() {
      if (disposed) return;
      disposed = true;
      cancelAnimationFrame(frame);
      sight.disconnect();
      sizes.disconnect();
      listening.abort();
      controls.removeEventListener('start', stopRotation);
      controls.removeEventListener('change', markStale);
      controls.dispose();
      freeModel(scene);
      freeLight();
      renderer.dispose();
      renderer.forceContextLoss();
      canvas.remove();
    },
  };
}
