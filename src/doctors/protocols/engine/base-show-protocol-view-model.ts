import { markRaw } from 'vue';
import { calendar, format, getLanguageText, texts } from '../../../localization';
import type { PatientProfile } from '../../../profile';
import { wait } from '../../../shell/helpers/wait';
import { personShown } from '../../../shell/storage/person-shown';
import { type SheetAction, ViewModel } from '../../../toolkit';
import type { BaseProtocolService, ProtocolNeeds } from '../base-protocol-service';
import type { InstalledProtocol, ProtocolAction, ProtocolComponent, ProtocolItem } from '../model/installed-protocol';
import { unreadNotifications } from '../model/items';
import { protocolEvents } from '../protocol-events';
import { actionKinds } from './actions';
import { bindingValue } from './binding-value';
import { createExpressions, type Expressions, isForLanguage, type ProtocolLocals } from './component-code';
import type { ComponentStart } from './component-start';

/** A press in a protocol's markup. */
interface Press {
  target: EventTarget | null;
  /** the control whose handler runs */
  button?: HTMLElement;
}

interface Recording {
  componentId: string;
  actions?: ProtocolAction[];
  items?: ProtocolItem[];
  /** id of the questionnaire that was answered */
  source?: string;
}

/** A part of the screen that more than a press can start. */
interface Startable {
  start(): unknown;
}

/** What an app writes elsewhere, such as a vital sign: into the record that it is given, whoever is shown by then. */
const isFollowing = (result: unknown): result is (record: PatientProfile) => unknown => typeof result === 'function';

/** Code that never says that it is ready, and pictures that don't come, don't keep the patient out. */
const PATIENCE = 10_000;

/** One open care protocol: what its layout reads and does. Protocols call the members by these names. */
export class BaseShowProtocolViewModel extends ViewModel {
  readonly protocol: InstalledProtocol;
  readonly resPath: string;
  /** what it was opened with, for editions with records of their own */
  data: object = {};
  /** files that the layout still waits for */
  preloads: string[];
  /** Changes with the protocol's data: all that reads it is evaluated again. */
  dataChanged: string = crypto.randomUUID();
  isStarted = false;
  hasLoadingError = false;
  readonly expressionsCache = markRaw(new Map<string, Expressions | undefined>());
  /** Resolves when it is shown, can't be, or was left. */
  readonly started: Promise<void>;
  #start?: ComponentStart;
  #onStarted!: () => void;
  readonly #startables = markRaw(new Map<string, Startable>());
  /** components whose press is being recorded */
  readonly #recording = markRaw(new Set<string>());

  constructor(
    readonly protocolService: BaseProtocolService,
    protected readonly services: ProtocolNeeds,
    protocol: InstalledProtocol,
    readonly locals: ProtocolLocals,
  ) {
    super();
    this.started = new Promise((resolve) => {
      this.#onStarted = resolve;
    });
    // The protocol's code keeps the record: it stays the same one and follows the changes.
    this.protocol = { ...protocol };
    this.preloads = [...(protocol.meta.preloads ?? [])];
    this.resPath = `${services.site.root}/protocols/${protocol.protocolKey}/`;
    this.track(() => calendar.onChange(() => this.#renewDay()));
  }

  get title(): string {
    return getLanguageText(this.protocol.meta.name);
  }

  /** Its components have started, and the pictures that it can't be without are there. */
  get isReady(): boolean {
    return this.isStarted && this.preloads.length === 0;
  }

  /** The layout is drawn. */
  async start(start: ComponentStart): Promise<void> {
    this.#start = markRaw(start);
    // The patient may leave meanwhile, or try again.
    const isWanted = () => this.#start === start;
    const patience = wait(PATIENCE);
    try {
      const specificItems = this.protocolService.initializeSpecificItems(this.protocol, this, this.data);
      await Promise.race([Promise.all([start.run(), specificItems]), patience]);
    } catch (error) {
      if (isWanted()) this.fail(error);
    }
    if (!isWanted() || this.hasLoadingError) return;
    this.isStarted = true;
    this.#onStarted();
    if (this.protocolService.currentViewModel === this) this.onViewShown();
    await patience;
    if (isWanted()) this.preloads = [];
  }

  /** The patient sees that the protocol can't be shown, and tries again. */
  fail(error: unknown): void {
    this.services.reports.trackError(error);
    this.hasLoadingError = true;
    this.#onStarted();
  }

  retryLoad(): void {
    this.expressionsCache.clear();
    this.hasLoadingError = false;
  }

  /** The protocol's code has drawn what belongs into that element. */
  componentReady(elementId: string): void {
    this.#start?.componentReady(elementId);
  }

  /** For markup: a picture that the layout waits for is there. The layout itself tells of those that can't be had. */
  resourceLoaded({ target }: Press): void {
    const { src = '' } = target as HTMLImageElement;
    const file = src.slice(new URL(this.resPath, location.href).href.length);
    const index = this.preloads.indexOf(file);
    if (index >= 0) this.preloads.splice(index, 1);
  }

  /** The record has changed. Its makers may have a new version, too: what is open goes on with the one that it began with, code,
   *  texts and layout alike. */
  changeProtocol(protocol: InstalledProtocol): void {
    Object.assign(this.protocol, protocol, { meta: this.protocol.meta });
    this.dataChanged = crypto.randomUUID();
  }

  /** Its code compares the dates of its items with today, also where it draws by itself. */
  #renewDay(): void {
    const { clientItems, serverItems } = this.protocol;
    const renewed = { clientItems: clientItems && [...clientItems], serverItems: serverItems && [...serverItems] };
    this.changeProtocol({ ...this.protocol, ...renewed });
  }

  getBoolean(path: string): unknown {
    return this.#read(path, 'boolean') ?? false;
  }

  getText(path: string): unknown {
    return this.#read(path, 'text') ?? '';
  }

  getObj(path: string): unknown {
    return this.#read(path, 'obj');
  }

  getFunc(path: string): unknown {
    return this.#read(path, 'func', true) ?? (() => {});
  }

  getNotifications(componentId: string): number {
    void this.dataChanged;
    return this.getComponentNotifications(componentId);
  }

  getComponentNotifications(componentId: string): number {
    return unreadNotifications(this.protocol, componentId).length;
  }

  readNotifications(componentId: string): void {
    if (this.getComponentNotifications(componentId) > 0)
      void this.protocolService.readNotifications(this.protocol._id, componentId);
  }

  getComponent(componentId: string): ProtocolComponent | undefined {
    const { components = [] } = this.protocol.meta;
    return components.find((component) => component.componentId === componentId && isForLanguage(component));
  }

  /** Leads to a component, whose own code goes on from there. False: it doesn't take visitors. */
  navigateTo(componentId?: string, argument?: string): boolean {
    this.protocolService.onProtocolShown(this);
    const { components = [] } = this.protocol.meta;
    const ofAnyLanguage = components.find((one) => one.componentId === componentId);
    const component = this.getComponent(componentId ?? '') ?? ofAnyLanguage;
    const expressions = component && this.getExpressionsObj(component);
    if (!expressions?.onNavigate) return false;
    expressions.onNavigate(argument);
    return true;
  }

  /** Nothing for code that fails: its component does without. */
  getExpressionsObj(component: ProtocolComponent): Expressions | undefined {
    const { componentId } = component;
    if (!component.expressions) return undefined;
    if (!this.expressionsCache.has(componentId)) {
      let expressions: Expressions | undefined;
      try {
        expressions = markRaw(createExpressions(component, [this.protocol, this.locals, this]));
      } catch (error) {
        console.error(error);
      }
      this.expressionsCache.set(componentId, expressions);
    }
    return this.expressionsCache.get(componentId);
  }

  /** For markup: records what the pressed component declares. */
  async performCustomActions({ target, button }: Press): Promise<void> {
    const ofTarget = target instanceof HTMLElement ? target.dataset : {};
    const componentId = ofTarget.componentId ?? button?.dataset.componentId;
    if (!componentId || this.#recording.has(componentId)) return;
    this.#recording.add(componentId);
    const actions = this.getComponent(componentId)?.meta?.actions?.filter(({ type }) => type === 'custom');
    await this.recordData({ componentId, actions }).finally(() => this.#recording.delete(componentId));
    if (ofTarget.resetScroll ?? button?.dataset.resetScroll) this.services.navigation.resetCurrentViewScroller();
  }

  /** Carries out the actions, keeps what they answer and starts the component that they name. Functions among the answers
   *  follow once the rest is kept. False: it couldn't be, and the patient has read why. */
  async recordData({ componentId, actions = [], items = [], source }: Recording): Promise<boolean> {
    const { dialogs, navigation, profileService, recordSender } = this.services;
    const { _id: id, clientItems = [] } = this.protocol;
    const person = personShown(this.services);
    const recording = recordSender.send({
      what: ['actions', id, componentId, actions, items, source, clientItems.length],
      // The code may have written something elsewhere: another try sends what it has answered, and doesn't run it again.
      before: () => this.performActions(componentId, actions, items, source),
      send: async (results) => {
        const recorded = results.filter((result) => !isFollowing(result) && result.type !== 'startComponent');
        await this.protocolService.recordItems(id, recorded, person);
        return results;
      },
      find: async () => undefined,
    });
    try {
      await navigation.guardSlowPromise(recording);
    } catch (error) {
      await dialogs.showMessage(error);
      return false;
    }
    this.dataChanged = crypto.randomUUID();
    const results = await recording;
    try {
      for (const follow of (results as unknown[]).filter(isFollowing))
        await navigation.guardSlowPromise(Promise.resolve(follow(profileService.lastKnown(person))));
    } catch (error) {
      await dialogs.showMessage(error);
    }
    const started = results.find(({ type }) => type === 'startComponent');
    if (started) this.startComponent(String(started.component));
    return true;
  }

  /** One after another: a later one may build on an earlier one. */
  async performActions(
    componentId: string,
    actions: ProtocolAction[],
    items: ProtocolItem[] = [],
    source?: string,
  ): Promise<ProtocolItem[]> {
    const component = this.getComponent(componentId);
    const results: ProtocolItem[] = [];
    if (component)
      for (const action of actions) {
        const result = await actionKinds[action.type]?.(this, { component, action, items, source });
        results.push(...([result ?? []].flat() as ProtocolItem[]));
      }
    return results;
  }

  /** For editions with actions of their own. */
  async performSpecificActions(..._: unknown[]): Promise<ProtocolItem[]> {
    return [];
  }

  /** A component that others start by its name. Answers the function that ends that. */
  addStartable(componentId: string, component: Startable): () => void {
    this.#startables.set(componentId, component);
    return () => {
      // When it is drawn anew, the new one is there before the old one goes.
      if (this.#startables.get(componentId) === component) this.#startables.delete(componentId);
    };
  }

  startComponent(componentId: string): void {
    const startable = this.#startables.get(componentId);
    if (startable) startable.start();
    else this.#start?.press(componentId);
  }

  getProtocolActions(): SheetAction[] {
    return [{ id: protocolEvents.uninstallProtocol, text: texts.uninstall, cssClass: 'alert-text' }];
  }

  onProtocolAction({ id }: SheetAction): void {
    if (id === protocolEvents.uninstallProtocol) void this.removeProtocol();
  }

  async removeProtocol(): Promise<void> {
    const question = format(texts.confirmUninstall, this.title);
    if (await this.services.dialogs.showConfirm(question)) await this.protocolService.removeProtocol(this.protocol);
  }

  onViewShown(): void {
    this.protocolService.onProtocolShown(this);
  }

  onNavigateBack(): void {
    this.protocolService.clearCurrentProtocol();
  }

  override dispose(): void {
    super.dispose();
    this.#start = undefined;
    this.#onStarted();
  }

  /** "component.name"; without a name that of the reader counts. */
  #read(path: string, ownName: string, isFunction = false): unknown {
    void this.dataChanged;
    const [componentId = '', name = ownName] = path.split('.');
    const component = this.getComponent(componentId);
    return component && bindingValue(this, component, name, isFunction);
  }
}
