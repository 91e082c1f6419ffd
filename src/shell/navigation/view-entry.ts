import type { TransitionName, View } from '../../toolkit';
import type { ConfirmOptions } from '../dialogs/dialogs';
import type { BackReplacement } from './section-history';
import type { SectionChange } from './section-service';

export type ViewId = string | number | symbol;

/** Definition of a view in its feature's table of views. The type of the view model follows from the props of
 *  `screen`. */
export interface ViewEntry<Model extends object = object> {
  viewId: ViewId;
  /** "#" and the id of the view's HTML element, such as "#doctor-thread" */
  elementId: string;
  screen: () => Promise<{ default: new () => { $props: { vm?: Model } } }>;
  /** Animation with which the view opens. A function is called each time that the view opens. */
  transition?: TransitionName | (() => TransitionName | undefined);
  /** true: the view keeps its view model when the user goes back from the view */
  isPersistent?: boolean;
  /** true: returning to the view selects the family member whose data the view shows. Default: `!isPersistent`. */
  keepsPerson?: boolean;
  /** true: `onNavigateBack` is called even if the view is persistent */
  strictNavigateBack?: boolean;
  hasTabStrip?: boolean;
  /** true: the view can be the first one of a section, although it isn't named after the section */
  isFirst?: boolean;
  /** true: the view's component stays on the page after the view was closed and has lost its view model. The component
   *  must then expect that `vm` is undefined. Without this option, the component is removed too. */
  keepsScreen?: boolean;
  /** Paused rendering, for long lists: the screen isn't updated while another view is shown. */
  restsUnseen?: boolean;
  /** Address of another view. Going back from that other view closes this view as well. */
  closeOn?: string;
  replaceBackView?: () => BackReplacement;
  /** Class from a clinic's script that changes the view's elements. */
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

/** Optional members of a view model that the application calls or reads. */
export interface ViewCallbacks {
  /** called when the model is bound to its view; the screen is drawn later */
  onViewBound?(view: ViewRecord): void;
  /** called when the view has finished sliding in and its screen is drawn */
  onViewShown?(view: ViewRecord): void;
  onWindowResize?(): void;
  onBeforeUnload?(event: BeforeUnloadEvent): void;
  onBeforeSectionChange?(change: SectionChange): void;
  onBeforeLogout?(record: { cancelLogout: boolean }): void;
  /** called when the view is closed, for example by a step back or a change of section */
  onNavigateBack?(view: ViewRecord): void;
  replaceBackView?(): BackReplacement;
  /** Id of the family member whom the view is about. Only needed if this can be another member than the one chosen in
   *  the application. */
  readonly personId?: string;
  /** Returns true if the view has entries that would be lost. The user is then asked before anything closes the
   *  view. */
  hasUnsavedChanges?(): boolean;
  /** True if the view contains a text that is stored as a draft. The application must then not close the view by
   *  itself, because the user may still be writing. The user can close it without being asked, because the draft is
   *  kept. */
  readonly hasDraft?: boolean;
  /** replaces the usual text of the question before leaving */
  readonly leavingQuestion?: ConfirmOptions;
  /** True while a save is running. Whether the user has to be asked before leaving is decided when the save has
   *  ended. */
  readonly loading?: boolean;
  /** Returns true to keep the view open for now, for example to save first. The view model calls `leave` later. */
  holdLeaving?(leave: () => void): boolean;
  /** Like `holdLeaving`, but called before the application closes or the user signs out. */
  holdEnd?(leave: () => void): boolean;
  /** Handles Android's back button, for views in which it does more than go back. Returns false to go back as usual. */
  onBackButton?(): boolean;
  /** Number of views that one step back closes. It is above 1 if the views before this one served only to open it. */
  readonly stepsBack?: number;
}

export interface ViewRecord extends Omit<ViewEntry, 'screen'> {
  view: View;
  viewModel?: ViewCallbacks;
  domManipulator?: DomManipulator;
  /** false once the view was left; it then needs a new view model before it can be shown again */
  isBound: boolean;
  forgetting?: ReturnType<typeof setTimeout>;
}
