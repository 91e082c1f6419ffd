import { markRaw } from 'vue';
import { ObservableObject } from '../../toolkit';
import type { Services } from '../services';
import type { BackStep } from './section-history';

/** Runs one section of the page. Everything is optional. */
export interface SectionModule {
  /** Features whose services the section needs: they are there before its first view shows. */
  readonly features?: string[];
  /** Asks for the section's records while the code of its features is still on its way. */
  askAhead?(): void;
  /** Shows the section's first view, then calls `done`; `done(true)` also forgets the views opened above it. */
  prepareDefaultView?(done: (resetState?: boolean) => void): void | Promise<void>;
  /** The section is entered again, or is the current one while the application comes back to the front or regains its
   *  connection: reads its lists again. `CacheService` says how; what is still valid costs no request. */
  refresh?(): void;
  canAddNewEntity?(): boolean;
  addNewEntity?(): void;
  /** Replaces the step back of the close buttons. */
  onCloseView?(): void;
  onNavigateBack?(step: BackStep): void;
  /** Takes the calls of page controls instead of the module. */
  currentViewModel?: object;
}

/** Modules that others call, by name. A feature types its own:
 *  `declare module '…/module-registry' { interface SectionModules { messages: MessagesModule } }` */
// biome-ignore lint/suspicious/noEmptyInterface: grows with the features
export interface SectionModules {}

type ModuleClass = new (services: Services) => SectionModule;

/** The section modules by name. A class is made into a module when somebody first needs it. */
export abstract class ModuleRegistry<Events extends object> extends ObservableObject<Events> {
  // Any name can stand in the page's address, and a plain record would have a module "constructor".
  readonly modulesTypes: Record<string, ModuleClass | SectionModule> = Object.create(null);
  /** the modules made so far */
  readonly modules: Record<string, SectionModule> = Object.create(null);
  /** Resolves when every module that the start waits for is registered. */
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

  /** A module whose code is too large for the start registers twice: first only the `features` it comes with, then itself
   *  when their services are made. */
  register(name: string, type: ModuleClass | SectionModule): void {
    delete this.modules[name];
    this.modulesTypes[name] = typeof type === 'function' ? type : markRaw(type);
    if (this.#missing().length === 0) this.#reportModulesLoaded();
    if (name === this.services.sectionService.currentSection) this.tryInitializeModule(name);
  }

  /** All features have registered. A module that is still missing won't come: the application starts without it. */
  endRegistration(): void {
    const missing = this.#missing();
    this.isRegistrationOver = true;
    if (missing.length) this.services.reports.trackError(`These modules never registered: ${missing.join(', ')}`);
    this.#reportModulesLoaded();
    const { currentSection } = this.services.sectionService;
    if (!this.modulesTypes[currentSection]) this.tryInitializeModule(currentSection);
  }

  /** Nothing for a name that isn't registered, and for a module that can't be made. */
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
