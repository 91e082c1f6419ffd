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

/** Press event in a protocol's markup. */
interface Press {
  target: EventTarget | null;
  /** the control whose event handler runs */
  button?: HTMLElement;
}

interface Recording {
  componentId: string;
  actions?: ProtocolAction[];
  items?: ProtocolItem[];
  /** id of the questionnaire that was answered */
  source?: string;
}

/** Component that can be started by other code, and not only by a press. */
interface Startable {
  start(): unknown;
}

/** Returns whether the result of a protocol's action is a function. An action returns a function if something must also
 *  be stored outside the protocol, such as a vital sign. `recordData` calls this function after it has stored the
 *  protocol's own data. */
const isFollowing = (result: unknown): result is (record: PatientProfile) => unknown => typeof result === 'function';

/** Time-out in milliseconds for the protocol's code and pictures. After it, the protocol is shown without waiting for
 *  them. */
const PATIENCE = 10_000;

/** View model of an open care protocol. The code and layout of protocols use its members by name. */
export class BaseShowProtocolViewModel extends ViewModel {
  readonly protocol: InstalledProtocol;
  readonly resPath: string;
  /** Data that was passed when the protocol was opened. The application itself passes none. A clinic's script can pass
   *  some for its own version of `initializeSpecificItems`. */
  data: object = {};
  /** files for which the layout is still waiting */
  preloads: string[];
  /** Random id that changes with the protocol's data. Everything that reads this id is evaluated again after a
   *  change. */
  dataChanged: string = crypto.randomUUID();
  isStarted = false;
  hasLoadingError = false;
  readonly expressionsCache = markRaw(new Map<string, Expressions | undefined>());
  /** Resolves when the protocol is shown, can't be shown, or was left. */
  readonly started: Promise<void>;
  #start?: ComponentStart;
  #onStarted!: () => void;
  readonly #startables = markRaw(new Map<string, Startable>());
  /** ids of the pressed components whose data is still being recorded; another press on them is ignored */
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
    // Copies `protocol`, because `changeProtocol` would otherwise change the caller's object.
    this.protocol = { ...protocol };
    this.preloads = [...(protocol.meta.preloads ?? [])];
    this.resPath = `${services.site.root}/protocols/${protocol.protocolKey}/`;
    this.track(() => calendar.onChange(() => this.#renewDay()));
  }

  get title(): string {
    return getLanguageText(this.protocol.meta.name);
  }

  /** Returns whether the components have started and the required pictures have loaded. */
  get isReady(): boolean {
    return this.isStarted && this.preloads.length === 0;
  }

  /** Starts the components. `ProtocolLayout` calls this function when it has drawn the layout. */
  async start(start: ComponentStart): Promise<void> {
    this.#start = markRaw(start);
    // Returns whether this start still counts: the patient may leave or try again while it is running.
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

  /** Shows that the protocol can't be displayed, with a button to try again. */
  fail(error: unknown): void {
    this.services.reports.trackError(error);
    this.hasLoadingError = true;
    this.#onStarted();
  }

  retryLoad(): void {
    this.expressionsCache.clear();
    this.hasLoadingError = false;
  }

  /** Called by the protocol's code when it has drawn the content of an element. */
  componentReady(elementId: string): void {
    this.#start?.componentReady(elementId);
  }

  /** Called by the protocol's markup when a picture has loaded, and by `ProtocolLayout` when one has failed. */
  resourceLoaded({ target }: Press): void {
    const { src = '' } = target as HTMLImageElement;
    const file = src.slice(new URL(this.resPath, location.href).href.length);
    const index = this.preloads.indexOf(file);
    if (index >= 0) this.preloads.splice(index, 1);
  }

  /** Updates `this.protocol` without replacing it, because the protocol's code keeps a reference to this object. */
  changeProtocol(protocol: InstalledProtocol): void {
    // Keeps the old `meta`, because the screen already runs its code and layout.
    Object.assign(this.protocol, protocol, { meta: this.protocol.meta });
    this.dataChanged = crypto.randomUUID();
  }

  /** Updates the protocol on a new day, because its code compares dates with today. */
  #renewDay(): void {
    const { clientItems, serverItems } = this.protocol;
    // Copies the lists, because some components are drawn again only when they get a new list.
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

  /** Opens a component by calling the function `onNavigate` of its code. Returns false if there is no such function. */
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

  /** Returns the functions of a component's code. Returns nothing if the code fails, so the component works without
   *  them. */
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

  /** Called by markup. Runs the pressed component's actions of the type "custom", and records their results. */
  async performCustomActions({ target, button }: Press): Promise<void> {
    const ofTarget = target instanceof HTMLElement ? target.dataset : {};
    const componentId = ofTarget.componentId ?? button?.dataset.componentId;
    if (!componentId || this.#recording.has(componentId)) return;
    this.#recording.add(componentId);
    const actions = this.getComponent(componentId)?.meta?.actions?.filter(({ type }) => type === 'custom');
    await this.recordData({ componentId, actions }).finally(() => this.#recording.delete(componentId));
    if (ofTarget.resetScroll ?? button?.dataset.resetScroll) this.services.navigation.resetCurrentViewScroller();
  }

  /** Runs actions and records their results. Resolves with false if they couldn't be recorded. */
  async recordData({ componentId, actions = [], items = [], source }: Recording): Promise<boolean> {
    const { dialogs, navigation, profileService, recordSender } = this.services;
    const { _id: id, clientItems = [] } = this.protocol;
    const person = personShown(this.services);
    const recording = recordSender.send({
      what: ['actions', id, componentId, actions, items, source, clientItems.length],
      // The protocol's code runs in `before`, because `before` isn't repeated when sending is tried a second time. If
      // the code ran again, it could store data twice.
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
      // The data belongs to `person`, even if the user has switched to another family member.
      for (const follow of (results as unknown[]).filter(isFollowing))
        await navigation.guardSlowPromise(Promise.resolve(follow(profileService.lastKnown(person))));
    } catch (error) {
      await dialogs.showMessage(error);
    }
    const started = results.find(({ type }) => type === 'startComponent');
    if (started) this.startComponent(String(started.component));
    return true;
  }

  /** Runs actions one after another, because a later one may depend on an earlier one. Resolves with their results. */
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

  /** Does nothing by default. A clinic's script can replace this function to carry out the protocol's actions of the
   *  type "custom" that have a `route`. The script decides what a `route` means, and resolves with the items to
   *  record. */
  async performSpecificActions(..._: unknown[]): Promise<ProtocolItem[]> {
    return [];
  }

  /** Registers a component, so that `startComponent` can start it. Returns a function that removes the component
   *  again. */
  addStartable(componentId: string, component: Startable): () => void {
    this.#startables.set(componentId, component);
    return () => {
      // When a component is drawn again, its new instance registers before the old one is removed. So the old one must
      // not delete the entry of the new one.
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

  /** Returns the value for a path such as "diary.done": the component's id and the name of the value. If the path has
   *  no name, `ownName` is used. */
  #read(path: string, ownName: string, isFunction = false): unknown {
    void this.dataChanged;
    const [componentId = '', name = ownName] = path.split('.');
    const component = this.getComponent(componentId);
    return component && bindingValue(this, component, name, isFunction);
  }
}
