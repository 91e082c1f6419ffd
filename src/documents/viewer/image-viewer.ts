import { texts } from '../../localization';
import { ObservableObject } from '../../toolkit';
import type { ImageRecord } from '../model/image-record';
import { MEASURES, type Measure } from './image-surface';
import { groupImages, type ImageGroup } from './model/image-groups';
import { type OpenSurface, surfacesFor } from './open-surface';
import type { ServiceFiles } from './service-files';
import { type Grid, gridOf, type Layout } from './viewer-layout';
import type { ViewerTool } from './viewer-tools';
import { Viewport } from './viewport';

const asMeasure = (action: string): Measure | undefined => MEASURES.find((measure) => measure === action);

/** View model of the image viewer, which shows the pictures of a document in up to four viewports. */
export class ImageViewer extends ObservableObject {
  readonly imageGroups: ImageGroup[];
  readonly imageId: string;
  viewer: Grid;
  viewports: Viewport[] = [];
  /** for each viewport, the index of the group that it shows */
  imageIndexes: number[] = [0];
  /** index of the selected viewport */
  currentImageIndex = 0;
  /** the selected tool; empty if there is none */
  currentAction: ViewerTool['action'] | '' = '';
  isChoosing = false;
  isLayoutSheetOpen = false;
  /** true while the service is asked whether it has all slices */
  isChecking = false;
  /** text of a dialog that stays open until the user confirms it */
  alert = '';

  readonly #openSurface: OpenSurface;
  /** indexes of the groups whose files the service has ready */
  readonly #loadedImageGroups = new Set<number>();
  #check?: Promise<boolean>;

  constructor(
    record: Pick<ImageRecord, '_id'> & Partial<ImageRecord>,
    readonly service: ServiceFiles,
    private readonly platform?: string,
    openSurface?: OpenSurface,
  ) {
    super();
    this.imageGroups = groupImages(record);
    this.imageId = record._id;
    this.viewer = gridOf('1x1', platform);
    this.#openSurface = openSurface ?? surfacesFor(service);
    this.#makeViewports();
  }

  get current(): Viewport | undefined {
    return this.viewports[this.currentImageIndex];
  }

  /** index of the group that the selected viewport shows */
  get groupIndex(): number {
    return this.imageIndexes[this.currentImageIndex] ?? 0;
  }

  isDisabled({ action, isPlayTool }: ViewerTool): boolean {
    const { current } = this;
    if (action === 'chooseLayout') return !current;
    if (!current || current.isWaiting) return true;
    return Boolean(isPlayTool && !current.isStack) || Boolean(asMeasure(action) && !current.canMeasure);
  }

  async use(tool: ViewerTool): Promise<void> {
    const { current } = this;
    if (!current || this.isDisabled(tool)) return;
    if (tool.action === 'chooseLayout') {
      this.isLayoutSheetOpen = true;
      return;
    }
    if (this.currentAction === tool.action) {
      this.#turnOn('');
      return;
    }
    if (tool.needsAll && !(await this.checkImageGroup())) return;
    // Another viewport or group may have been selected while the service was asked.
    if (current !== this.current || this.isDisabled(tool)) return;
    this.#turnOn(tool.isToggle ? tool.action : '');
    if (tool.action === 'invert') current.invert();
    else if (tool.action === 'playClip') current.playClip();
    else if (tool.action === 'stopClip') current.stopClip();
  }

  /** Downloads the current file of a viewport, even if the viewport can't display that file. */
  async saveFile({ group, index }: Viewport): Promise<void> {
    await this.service.save(group.images[index]!).catch(() => {
      this.alert = texts.imageClientUnavailableMessage;
    });
  }

  /** Shows a slice by its index, provided that the service has all slices of the group. */
  async showSlice(viewport: Viewport, index: number): Promise<void> {
    this.select(viewport);
    viewport.stopClip();
    if (await this.checkImageGroup()) await viewport.showSlice(index);
  }

  /** Scrolls by a number of slices, backwards if `by` is negative, provided that the service has all slices. */
  async scroll(viewport: Viewport, by: number): Promise<void> {
    this.select(viewport);
    viewport.stopClip();
    if (await this.checkImageGroup()) await viewport.scroll(by);
  }

  select(viewport: Viewport): void {
    const index = this.viewports.indexOf(viewport);
    if (index < 0 || index === this.currentImageIndex) return;
    this.current?.measure(undefined);
    this.currentImageIndex = index;
    this.#applyAction();
  }

  setLayout(layout: Layout): void {
    this.isLayoutSheetOpen = false;
    for (const viewport of this.viewports) viewport.close();
    this.viewer = gridOf(layout, this.platform);
    this.currentImageIndex = 0;
    this.#makeViewports();
  }

  chooseLayout11 = (): void => this.setLayout('1x1');
  chooseLayout21 = (): void => this.setLayout('2x1');
  chooseLayout12 = (): void => this.setLayout('1x2');
  chooseLayout22 = (): void => this.setLayout('2x2');

  previousImage = (): void => this.showGroup(this.groupIndex - 1);
  nextImage = (): void => this.showGroup(this.groupIndex + 1);

  selectImage = (): void => {
    this.isChoosing = true;
  };

  showGroup(index: number): void {
    const group = this.imageGroups[index];
    if (!group || !this.current || index === this.groupIndex) return;
    this.imageIndexes[this.currentImageIndex] = index;
    this.current.showGroup(group);
    this.#applyAction();
  }

  /** Resolves with whether the service has all files of the selected group. After an upload, the service needs a while
   *  to unpack large archives. */
  async checkImageGroup(): Promise<boolean> {
    const index = this.groupIndex;
    if (this.#loadedImageGroups.has(index)) return true;
    // All calls share one request, because turning the mouse wheel causes many calls.
    this.#check ??= this.#askService(index);
    return this.#check;
  }

  async #askService(index: number): Promise<boolean> {
    // Covers the page, so that the user can't choose another group before the reply.
    this.isChecking = true;
    const isReady = await this.service.checkImages(this.imageGroups[index]!.images).catch(() => false);
    this.isChecking = false;
    this.#check = undefined;
    if (isReady) this.#loadedImageGroups.add(index);
    else this.alert = texts.imageClientGroupLoadingMessage;
    return isReady;
  }

  #makeViewports(): void {
    const { rows, columns } = this.viewer;
    const count = this.imageGroups.length ? rows * columns : 0;
    this.imageIndexes = Array.from({ length: count }, (_, index) => this.imageIndexes[index] ?? 0);
    this.viewports = this.imageIndexes.map((group) => {
      const viewport = new Viewport(this.imageGroups[group]!, this.#openSurface);
      viewport.bind('change', () => this.#applyAction());
      return viewport;
    });
  }

  #turnOn(action: this['currentAction']): void {
    this.currentAction = action;
    this.#applyAction();
  }

  /** Applies the selected tool to the selected viewport, or deselects a tool that is of no use there. */
  #applyAction(): void {
    const { current, currentAction } = this;
    if (!current || current.isWaiting) return;
    const measure = asMeasure(currentAction);
    if ((currentAction === 'stackScroll' && !current.isStack) || (measure && !current.canMeasure))
      this.currentAction = '';
    current.measure(asMeasure(this.currentAction));
  }
}
