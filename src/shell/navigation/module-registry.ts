import { markRaw } from 'vue';
import { ObservableObject } from '../../toolkit';
import type { Services } from '../services';
import type { BackStep } from './section-history';

/** Code behind one section of the application, such as a tab. Every member is optional. */
export interface SectionModule {
  /** names of the features whose services the section needs; they load before its first view is shown */
  readonly features?: string[];
  /** Requests the section's records early, while the code of its features is still loading. */
  askAhead?(): void;
  /** Shows the section's first view, then calls `done`. `done(true)` also removes all other views from the section's
   *  history. */
  prepareDefaultView?(done: (resetState?: boolean) => void): void | Promise<void>;
  /** Reads the section's lists again. Called when the user returns to the section or presses its tab again, and for the
   *  open section when the application comes to the foreground or reconnects. Lists that are still valid come from the
   *  cache (see `CacheService`). */
  refresh?(): void;
  canAddNewEntity?(): boolean;
  addNewEntity?(): void;
  /** Called by close buttons, in place of a step back. */
  onCloseView?(): void;
  onNavigateBack?(step: BackStep): void;
  /** View model whose methods page controls call, in place of the module's methods. */
  currentViewModel?: object;
}

/** Types of the modules that other code finds by name. Each feature adds its own:
 *  `declare module '…/module-registry' { interface SectionModules { messages: MessagesModule } }` */
// biome-ignore lint/suspicious/noEmptyInterface: grows with the features
export interface SectionModules {}

type ModuleClass = new (services: Services) => SectionModule;

/** Registry of the section modules by name. A class is instantiated when its module is first needed. */
export abstract class ModuleRegistry<Events extends object> extends ObservableObject<Events> {
  // Without a prototype, because names come from the page's address: an ordinary object has a member "constructor".
  readonly modulesTypes: Record<string, ModuleClass | SectionModule> = Object.create(null);
  /** the modules created so far */
  readonly modules: Record<string, SectionModule> = Object.create(null);
  /** Resolves when all modules that the start waits for are registered, or can't come any more. */
  readonly modulesLoaded: Promise<void>;
  protected isRegistrationOver = false;
  #reportModulesLoaded!: () => void;

  constructor(protected readonly services: Services) {
    super();
    this.modulesLoaded = new Promise((resolve) => {
      this.#reportModulesLoaded = resolve;
    });
  }

  abstract tryInitializeModule(name: string): void;

  /** Registers a module. If its code is too large for the start, a placeholder with only its `features` is registered
   *  first, and the module itself once their services exist. */
  register(name: string, type: ModuleClass | SectionModule): void {
    delete this.modules[name];
    this.modulesTypes[name] = typeof type === 'function' ? type : markRaw(type);
    if (this.#missing().length === 0) this.#reportModulesLoaded();
    if (name === this.services.sectionService.currentSection) this.tryInitializeModule(name);
  }

  /** Called when every feature has tried to register its modules. Those of a feature that failed won't come, so the
   *  application starts without them. */
  endRegistration(): void {
    const missing = this.#missing();
    this.isRegistrationOver = true;
    if (missing.length) this.services.reports.trackError(`These modules never registered: ${missing.join(', ')}`);
    this.#reportModulesLoaded();
    const { currentSection } = this.services.sectionService;
    if (!this.modulesTypes[currentSection]) this.tryInitializeModule(currentSection);
  }

  /** Returns undefined if the name isn't registered, or if the constructor of the module throws. */
  getModuleByName<Name extends keyof SectionModules>(name: Name): SectionModules[Name] | undefined;
  getModuleByName(name: string): SectionModule | undefined;
  getModuleByName(name: string): SectionModule | undefined {
    const type = this.modulesTypes[name];
    try {
      if (type) this.modules[name] ??= typeof type === 'function' ? markRaw(new type(this.services)) : type;
    } catch (error) {
      this.services.reports.trackError(error);
    }
    return this.modules[name];
  }

  #missing(): string[] {
    return this.services.page.modules.filter((name) => !this.modulesTypes[name]);
  }
}
