import type { TransitionName, View } from '../../toolkit';
import type { ConfirmOptions } from '../dialogs/dialogs';
import type { BackReplacement } from './section-history';
import type { SectionChange } from './section-service';

export type ViewId = string | number | symbol;

/** One line of a feature's view table. `screen` tells which view model the view takes. */
export interface ViewEntry<Model extends object = object> {
  viewId: ViewId;
  /** "#" and the element's id */
  elementId: string;
  screen: () => Promise<{ default: new () => { $props: { vm?: Model } } }>;
  /** A function decides each time. */
  transition?: TransitionName | (() => TransitionName | undefined);
  /** The model lasts as long as the page: it stays bound when the view is left backwards. */
  isPersistent?: boolean;
  /** Each visit is about one person of the family. A persistent view that doesn't say so follows whoever is shown. */
  keepsPerson?: boolean;
  /** `onNavigateBack` is called even when the view is persistent. */
  strictNavigateBack?: boolean;
  hasTabStrip?: boolean;
  /** Its section can begin with it, as with the view that has the section's name. */
  isFirst?: boolean;
  /** The screen has parts that belong to no model. It gets `vm` as long as there is one. */
  keepsScreen?: boolean;
  /** Changes of what it shows are drawn when it is seen again, and not behind other views: for long lists. */
  restsUnseen?: boolean;
  /** Leaving this view backwards closes the entry's view too. */
  closeOn?: string;
  replaceBackView?: () => BackReplacement;
  /** What a script of an edition does to the view's elements. It is made with the first model, and told before it. */
  domManipulatorClass?: new (
    record: ViewRecord,
  ) => DomManipulator;
}

interface DomManipulator {
  onViewBound?(): void;
  onViewShown?(): void;
  onWindowResize?(): void;
}

export const defineView = <Model extends object>(entry: ViewEntry<Model>): ViewEntry<Model> => entry;

/** What a view model may offer to the page. */
export interface ViewCallbacks {
  /** bound to its view; the screen is drawn later */
  onViewBound?(view: ViewRecord): void;
  /** in place, with its screen drawn */
  onViewShown?(view: ViewRecord): void;
  onWindowResize?(): void;
  onBeforeUnload?(event: BeforeUnloadEvent): void;
  onBeforeSectionChange?(change: SectionChange): void;
  onBeforeLogout?(record: { cancelLogout: boolean }): void;
  /** the view is left backwards */
  onNavigateBack?(view: ViewRecord): void;
  replaceBackView?(): BackReplacement;
  /** Whom of the family the view is about, where it isn't whoever is shown when it opens. */
  readonly personId?: string;
  /** Something was entered that would be lost: whichever way the user leaves, they are asked first. */
  hasUnsavedChanges?(): boolean;
  /** Text that waits for the next visit, so nobody is asked about it. It ends with the person that it is about. */
  readonly hasDraft?: boolean;
  /** other words for that question */
  readonly leavingQuestion?: ConfirmOptions;
  /** A save is under way, and its outcome decides. */
  readonly loading?: boolean;
  /** In place of the question, such as to save first. True: the view stays, and `leave` follows when all is done. */
  holdLeaving?(leave: () => void): boolean;
  /** It goes on while other views are in front, and ends with the application. True: that waits, and `leave` follows when
   *  the user is sure. */
  holdEnd?(leave: () => void): boolean;
  /** Android's back button, where the view's own "Back" is more than a step back. Answers false while it isn't. */
  onBackButton?(): boolean;
  /** So many views are left with one step back: those before this one only led to it. */
  readonly stepsBack?: number;
}

export interface ViewRecord extends Omit<ViewEntry, 'screen'> {
  view: View;
  viewModel?: ViewCallbacks;
  domManipulator?: DomManipulator;
  /** false once the view was left: callers then make a new model */
  isBound: boolean;
  forgetting?: ReturnType<typeof setTimeout>;
}
