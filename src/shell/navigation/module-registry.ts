import { markRaw } from 'vue';
import { ObservableObject } from '../../toolkit';
import type { Services } from '../services';
import type { BackStep } from './section-history';

/** Code behind one section of the application, for example behind the tab for messages. */
export interface SectionModule {
  /** Names of the features whose services the section needs. These features are loaded before the section's first view
   *  is shown. */
  readonly features?: string[];
  /** Requests the section's records early, while the code of its features is still loading. */
  askAhead?(): void;
  /** Shows the section's first view, then calls `done`. `done(true)` also removes all other views from the section's
   *  history. */
  prepareDefaultView?(done: (resetState?: boolean) => void): void | Promise<void>;
  /** Reads the section's lists again. Called when the user returns to the section or to the application. */
  refresh?(): void;
  canAddNewEntity?(): boolean;
  addNewEntity?(): void;
  /** Called when a close button is pressed. Without this method, the button goes back by one view. */
  onCloseView?(): void;
  onNavigateBack?(step: BackStep): void;
  /** View model of the open view. If it is set, controls in page markup call its methods instead of the module's. */
  currentViewModel?: object;
}

/** Types of the modules by name. Each feature adds its own with `declare module`. */
// biome-ignore lint/suspicious/noEmptyInterface: grows with the features
export interface SectionModules {}

type ModuleClass = new (services: Services) => SectionModule;

/** Registry of the section modules by name. A class is instantiated when its module is first needed. */
export abstract class ModuleRegistry<Events extends object> extends ObservableObject<Events> {
  // No prototype, because the page's address may ask for a module named "constructor".
  readonly modulesTypes: Record<string, ModuleClass | SectionModule> = Object.create(null);
  readonly modules: Record<string, SectionModule> = Object.create(null);
  /** Resolves when all modules in `page.modules` are registered, or when `endRegistration` is called. */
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

  /** Registers the module of a section, and replaces an earlier module of the same name. */
  register(name: string, type: ModuleClass | SectionModule): void {
    delete this.modules[name];
    this.modulesTypes[name] = typeof type === 'function' ? type : markRaw(type);
    if (this.#missing().length === 0) this.#reportModulesLoaded();
    if (name === this.services.sectionService.currentSection) this.tryInitializeModule(name);
  }

  /** Called when every feature has registered its modules or has failed. */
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
