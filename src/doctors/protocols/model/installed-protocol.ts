/** Care protocol that a person has installed: a small application made by the service, with the data recorded in it.
 *  The user interface calls it an "app". */
export interface InstalledProtocol {
  _id: string;
  protocolKey: string;
  /** id of the doctor or clinic that was chosen at the installation */
  doctorId?: string;
  isHospital?: boolean;
  meta: ProtocolMeta;
  /** items recorded by the person, oldest first */
  clientItems?: ProtocolItem[];
  /** items added by the service, oldest first */
  serverItems?: ProtocolItem[];
  /** This field and the next one have items whose content only the protocol's own code knows. */
  patientClientItems?: unknown[];
  patientServerItems?: unknown[];
}

/** Definition of a protocol. `name`, `templates` and `layout` can each contain several languages in one string, such as
 *  "en: Heart, de: Herz". `getLanguageText` returns the part in the user's language. */
export interface ProtocolMeta {
  name: string;
  key: string;
  /** HTML of the icon */
  icon?: string;
  /** true if the patient may remove the protocol from the profile */
  canRemove?: boolean;
  /** HTML of blocks that the layout uses by name */
  templates?: string;
  /** HTML of the screen */
  layout: string;
  css?: string;
  /** files that must be loaded before the screen is shown */
  preloads?: string[];
  /** build date of the oldest phone application that can run the protocol, such as "2024-04-02" */
  minVersion?: string;
  /** JavaScript that exports the protocol's texts, one entry for each language; the key is a code such as "de" */
  locals?: Record<string, string>;
  components?: ProtocolComponent[];
}

export interface ProtocolComponent {
  /** Id of the component. If it is "vendor", `expressions` is a script that runs once for the whole page. */
  componentId: string;
  /** languages of the user interface for which the component exists; all if missing */
  languages?: string[];
  /** JavaScript that exports the component's class */
  expressions?: string;
  meta?: ComponentMeta;
}

export interface ComponentMeta {
  actions?: ProtocolAction[];
  bindings?: ProtocolBinding[];
  forms?: ProtocolFormDefinition[];
  /** initial data for the component's pages */
  default?: Record<string, unknown>;
}

/** Questionnaire of a protocol. */
export interface ProtocolFormDefinition {
  id: string;
  languages?: string[];
  [field: string]: unknown;
}

export interface ProtocolAction {
  type: 'load' | 'loadReact' | 'custom' | 'copy' | 'startComponent' | 'remove' | 'expression';
  /** "start": the action runs before a questionnaire opens. "complete": it runs after a questionnaire or a sequence of
   *  pages is finished. */
  event?: 'start' | 'complete';
  /** for "complete": id of the questionnaire that triggers the action; any questionnaire if missing */
  source?: string;
  /** name of the function that this action calls; `expressions` of its component contains it */
  expression?: string;
  elementId?: string;
  route?: string;
  data?: object;
  component?: string;
  /** types of the items to remove */
  items?: string[];
}

export interface ProtocolBinding {
  type: string;
  data?: unknown;
  /** JavaScript code that computes the value, such as "clientItems.length" */
  selector?: string;
  /** name of the function in the component's code that returns the value */
  expression?: string;
}

/** Item that the patient or the service has recorded. */
export interface ProtocolItem {
  id?: string;
  dateCreated?: string;
  language?: string;
  /** "form", "data", "custom", "remove", "notification" or a type of the protocol's own */
  type: string;
  /** id of the component; missing if the item belongs to the protocol as a whole */
  componentId?: string;
  unread?: boolean;
  /** For the type "remove": ids of the items to remove. */
  items?: string[];
  [field: string]: unknown;
}

/** Care protocol in the catalogue. */
export interface ProtocolCatalogEntry {
  _id: string;
  key: string;
  name: string;
  shortDescription?: string;
  /** HTML of the icon */
  icon?: string;
  color?: string;
  /** address of the terms; missing if the patient doesn't have to agree to any */
  termsLink?: string;
  privacyLink?: string;
  /** true if a doctor or clinic must be chosen before the installation */
  hasProviders?: boolean;
  /** Number of catalogue screens that a clinic's script has skipped. After the installation, the application goes back
   *  past all screens of the catalogue. It goes back this many steps fewer, because the skipped screens were never
   *  opened. */
  steps?: number;
}
