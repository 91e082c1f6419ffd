/** A care protocol that a person uses: a small application of the service's own, with what was recorded in it. In the
 *  interface it is called an app. */
export interface InstalledProtocol {
  _id: string;
  protocolKey: string;
  /** the provider who was chosen when it was installed */
  doctorId?: string;
  isHospital?: boolean;
  meta: ProtocolMeta;
  /** recorded here, oldest first */
  clientItems?: ProtocolItem[];
  /** added by the service, oldest first */
  serverItems?: ProtocolItem[];
  /** Only the protocol's own code knows what these are. */
  patientClientItems?: unknown[];
  patientServerItems?: unknown[];
}

/** What a protocol is made of. Texts of several languages are in one, such as "en: Back, de: Zurück". */
export interface ProtocolMeta {
  name: string;
  key: string;
  /** markup */
  icon?: string;
  /** The patient may take it off the profile. */
  canRemove?: boolean;
  /** markup in several languages: blocks that the layout names */
  templates?: string;
  /** markup in several languages */
  layout: string;
  css?: string;
  /** files that must be there before the screen is shown */
  preloads?: string[];
  /** build date of the oldest phone application that runs it, such as "2024-04-02" */
  minVersion?: string;
  /** code that makes the texts of a language, by its two letters */
  locals?: Record<string, string>;
  components?: ProtocolComponent[];
}

export interface ProtocolComponent {
  /** "vendor" holds a script for the whole page */
  componentId: string;
  /** of the interface; none means all */
  languages?: string[];
  /** code that makes the component's class */
  expressions?: string;
  meta?: ComponentMeta;
}

export interface ComponentMeta {
  actions?: ProtocolAction[];
  bindings?: ProtocolBinding[];
  forms?: ProtocolFormDefinition[];
  /** what a run of pages begins with */
  default?: Record<string, unknown>;
}

/** A questionnaire. */
export interface ProtocolFormDefinition {
  id: string;
  languages?: string[];
  [field: string]: unknown;
}

export interface ProtocolAction {
  type: 'load' | 'loadReact' | 'custom' | 'copy' | 'startComponent' | 'remove' | 'expression';
  /** of a questionnaire or a run of pages */
  event?: 'start' | 'complete';
  /** the only questionnaire after which it runs */
  source?: string;
  /** name of a function of the component's code */
  expression?: string;
  elementId?: string;
  route?: string;
  data?: object;
  component?: string;
  /** types of the records to remove */
  items?: string[];
}

export interface ProtocolBinding {
  type: string;
  data?: unknown;
  /** code that finds the value in what was recorded */
  selector?: string;
  expression?: string;
}

/** One thing that the patient or the service has recorded. */
export interface ProtocolItem {
  id?: string;
  dateCreated?: string;
  language?: string;
  /** "form", "data", "custom", "remove", "notification" or a name of the protocol's own */
  type: string;
  /** none: it belongs to the protocol as a whole */
  componentId?: string;
  unread?: boolean;
  /** Of "remove": ids of the records to remove. */
  items?: string[];
  [field: string]: unknown;
}

/** One app of the catalogue. */
export interface ProtocolCatalogEntry {
  _id: string;
  key: string;
  name: string;
  shortDescription?: string;
  /** markup */
  icon?: string;
  color?: string;
  /** None: nothing has to be agreed to. */
  termsLink?: string;
  privacyLink?: string;
  /** A provider is chosen first. */
  hasProviders?: boolean;
  /** From scripts of editions: how many screens fewer than the catalogue's two were opened to find it. */
  steps?: number;
}
