import type { Component } from 'vue';

type OptionType = StringConstructor | NumberConstructor | BooleanConstructor;

interface Role {
  load: () => Promise<{ default: Component }>;
  /** props that markup gives as data attributes: "data-max-rows" is `maxRows` */
  options: Record<string, OptionType>;
}

const role = (load: Role['load'], options: Role['options'] = {}): Role => ({ load, options });

/** Widgets that markup from the server may name by their role. A binding has the name of its prop, and "value" is the
 *  widget's v-model. */
export const roles: Record<string, Role> = {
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
  playvideobutton: role(() => import('./repeaters/PlayVideoButton.vue'), { muted: Boolean }),
  repeater: role(() => import('./repeaters/Repeater.vue')),
  tooltip: role(() => import('./binders/ToolTip.vue')),
  xlistview: role(() => import('./lists/XListView.vue')),
};

const readers = new Map<OptionType, (text: string) => unknown>([
  [String, (text) => text],
  [Number, Number],
  [Boolean, (text) => text !== 'false'],
]);

/** The options that an element's data attributes give, as props of its widget. */
export const readOptions = ({ options }: Pick<Role, 'options'>, dataset: DOMStringMap): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(options).flatMap(([name, type]) => {
      const text = dataset[name];
      return text === undefined ? [] : [[name, readers.get(type)!(text)]];
    }),
  );
