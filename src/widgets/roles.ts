/*
 * Maps role names in markup to Vue components and to the props that markup may set on them. Each
 * entry pairs a loader with the types of its options. `readOptions` goes through these types,
 * picks the matching data attributes and converts their text, so an attribute that isn't declared
 * for the role never becomes a prop.
 */
import type { Component } from 'vue';

/**
 * The constructors serve as keys of `readers`, so a new type here needs a reader there too.
 */
type OptionType = StringConstructor | NumberConstructor | BooleanConstructor;

export interface Role {
  /**
   * A function, so that the component's module is imported only when the widget is needed, not
   * when the registry is created.
   */
  load: () => Promise<{ default: Component }>;
  /** props that markup can set by data attributes, such as "data-max-rows" for `maxRows` */
  options: Record<string, OptionType>;
  /** named slots; a child element with the attribute "data-pages" fills the slot "pages" */
  parts?: string[];
}

export const role = (load: Role['load'], options: Role['options'] = {}, parts?: string[]): Role => ({
  load,
  options,
  parts,
});

/** Registry of the widgets that markup from the server can use, by role. Features add their own widgets. */
export const roles: Record<string, Role> = {
  actionsheetbutton: role(() => import('./choices/ActionSheetButton.vue'), { popupDirection: String }),
  autoresizetextarea: role(() => import('./inputs/AutoResizeTextarea.vue'), {
    rows: Number,
    maxRows: Number,
    extend: Boolean,
  }),
  button: role(() => import('./choices/plain-button')),
  buttongroup: role(() => import('./choices/ButtonGroup.vue'), { index: Number }),
  carousel: role(() => import('./carousel/ItemCarousel.vue'), { arrows: Boolean, keepCurrent: Boolean }),
  datecontrol: role(() => import('./dates/DateControl.vue')),
  datepickerext: role(() => import('./dates/DatePickerExt.vue'), {
    type: String,
    format: String,
    allowEmpty: Boolean,
    disabled: Boolean,
    tabindex: Number,
    inputClass: String,
    spanClass: String,
  }),
  documentrepeater: role(() => import('./repeaters/DocumentRepeater.vue'), {
    selectable: Boolean,
    deletable: Boolean,
    allowNew: Boolean,
  }),
  imagerepeater: role(() => import('./repeaters/ImageRepeater.vue'), {
    selectable: Boolean,
    deletable: Boolean,
    allowNew: Boolean,
    padding: String,
    calculation: String,
  }),
  numericselect: role(() => import('./inputs/NumericSelect.vue'), { placeholderLocal: String }),
  phonenumbercontrol: role(() => import('./inputs/PhoneNumberControl.vue')),
  playvideobutton: role(() => import('./repeaters/PlayVideoButton.vue'), { muted: Boolean }),
  qrcodedisplay: role(() => import('./displays/QRCodeDisplay.vue')),
  ratingbox: role(() => import('./displays/RatingBox.vue'), { hideCount: String }),
  repeater: role(() => import('./repeaters/Repeater.vue')),
  singleselect: role(() => import('./choices/SingleSelect.vue')),
  tooltip: role(() => import('./binders/ToolTip.vue')),
  vemoavatarimage: role(() => import('./binders/VemoAvatarImage.vue')),
  xlistview: role(() => import('./lists/XListView.vue'), { fixedHeaders: Boolean }),
};

/**
 * `Boolean` itself would turn the text "false" into true. Here an attribute without a value, which
 * arrives as an empty text, means true, and only the exact text "false" means false. A text that
 * isn't a number becomes NaN.
 */
const readers = new Map<OptionType, (text: string) => unknown>([
  [String, (text) => text],
  [Number, Number],
  [Boolean, (text) => text !== 'false'],
]);

/** Reads a widget's props from the data attributes of an element. */
export const readOptions = ({ options }: Pick<Role, 'options'>, dataset: DOMStringMap): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(options).flatMap(([name, type]) => {
      // An absent attribute yields no entry, so the component's own default applies. An empty one
      // is still read: it gives true for a Boolean and 0 for a Number.
      const text = dataset[name];
      return text === undefined ? [] : [[name, readers.get(type)!(text)]];
    }),
  );
