import type { HubSpot } from './draw-memories';
import { isHub, type NetNode } from './net-node';
import { emphasis, growth, isRelated, type Scene } from './scene';

/** Moves the elements of the hubs' faces. Each element is looked up only once. */
export class HubElements {
  private readonly found = new Map<string, HTMLElement>();

  constructor(private readonly layer: HTMLElement) {}

  private elementOf(id: string): HTMLElement | undefined {
    const known = this.found.get(id);
    if (known?.isConnected) return known;
    // Compared instead of used in a selector, since an id may contain any character.
    const element = [...this.layer.children].find(
      (child): child is HTMLElement => child instanceof HTMLElement && child.dataset.hub === id,
    );
    if (element) this.found.set(id, element);
    else this.found.delete(id);
    return element;
  }

  place(scene: Scene, now: number): HubSpot[] {
    return scene.nodes.filter(isHub).flatMap((node) => {
      const element = this.elementOf(node.id);
      return element ? [placeHub(element, scene, node, now)] : [];
    });
  }
}

function placeHub(element: HTMLElement, scene: Scene, node: NetNode, now: number): HubSpot {
  const distance = scene.camera.scaleOf(node);
  const scale = growth(scene, node, now) * distance;
  const { style, dataset } = element;
  style.setProperty('--mem-scale', distance.toFixed(2));
  style.transform = `translate(${node.px.toFixed(1)}px, ${node.py.toFixed(1)}px) translate(-50%, -27px) scale(${scale.toFixed(3)})`;
  style.opacity = String(emphasis(scene, node));
  // Distance fades the face; its name stays readable.
  style.setProperty('--mem-near', (isRelated(scene, node) ? 1 : 0.45 + 0.55 * node.pf).toFixed(2));
  style.zIndex = String(Math.round(2000 - node.pz));
  dataset.selected = String(node === scene.selected);
  dataset.hover = String(node === scene.hovered);
  return { x: node.px, y: node.py, depth: node.pz, scale };
}
