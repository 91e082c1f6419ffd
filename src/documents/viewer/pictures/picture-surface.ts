/*
 * Draws a picture through a single `img` element. `show` loads new bytes into it, while zoom,
 * position and colours are CSS styles on the same element, so they stay when another picture is
 * shown.
 */
import type { ImageSurface, SurfaceFiles } from '../image-surface';
import type { Place } from '../model/place';
import { FileUnreadable } from '../service-files';

/**
 * The lower limit is above 0 because the values change by multiplication, and a 0 could never grow
 * again.
 */
const within = (value: number) => Math.min(5, Math.max(0.2, value));

/** Shows photos and other pictures in an `img` element, where browsers never run scripts that a file contains. */
export class PictureSurface implements ImageSurface {
  readonly #image = new Image();
  #brightness = 1;
  #contrast = 1;
  #isInverted = false;

  constructor(
    element: HTMLElement,
    private readonly files: SurfaceFiles,
  ) {
    this.#image.alt = '';
    this.#image.draggable = false;
    element.append(this.#image);
  }

  async show(index: number): Promise<void> {
    const address = URL.createObjectURL(await this.files.read(index));
    this.#image.src = address;
    try {
      await this.#image.decode();
    } catch {
      throw new FileUnreadable();
    } finally {
      // Must wait until `decode` has settled, because the element loads from this address. Without
      // it, the browser would keep the blob in memory.
      URL.revokeObjectURL(address);
    }
    this.files.onArrived(1);
  }

  place({ zoom, x, y }: Place): void {
    this.#image.style.transform = `translate(${x}px, ${y}px) scale(${zoom})`;
  }

  changeWindow(right: number, down: number): void {
    // A `right` of 0.5 multiplies the contrast by 4 ** -0.5 = 0.5, and -0.5 doubles it, so
    // opposite drags cancel out unless `within` has cut a value off.
    this.#contrast = within(this.#contrast * 4 ** -right);
    this.#brightness = within(this.#brightness * 4 ** -down);
    this.#filter();
  }

  invert(): void {
    this.#isInverted = !this.#isInverted;
    this.#filter();
  }

  resize(): void {
    // Nothing to do, because the style sheet fits the picture to its viewport.
  }

  dispose(): void {
    this.#image.remove();
  }

  #filter(): void {
    // CSS applies filters from left to right, so brightness and contrast act on the inverted
    // colours.
    const inverted = this.#isInverted ? 'invert(1) ' : '';
    this.#image.style.filter = `${inverted}brightness(${this.#brightness}) contrast(${this.#contrast})`;
  }
}
