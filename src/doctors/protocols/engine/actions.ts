import type { ProtocolAction, ProtocolComponent, ProtocolItem } from '../model/installed-protocol';
import type { BaseShowProtocolViewModel } from './base-show-protocol-view-model';

export interface ActionRun {
  component: ProtocolComponent;
  action: ProtocolAction;
  items: ProtocolItem[];
  /** id of the questionnaire that was answered */
  source?: string;
}

/** Runs an action and returns its results. Most results are items that the application then saves in the protocol's
 *  records. */
type Run = (vm: BaseShowProtocolViewModel, run: ActionRun) => unknown;

/** Functions by the type of action that they run. `ComponentStart` runs the types "load" and "loadReact". */
export const actionKinds: Partial<Record<ProtocolAction['type'], Run>> = {
  custom: (vm, run) =>
    run.action.route
      ? vm.performSpecificActions(run.component, run.action, run.items, run.source)
      : { ...run.action.data, type: 'custom' },
  copy: (_, { items }) => items,
  startComponent: (_, { action }) => ({ type: 'startComponent', component: action.component }),
  remove: ({ protocol }, { action }) => {
    const removed = (protocol.clientItems ?? []).filter(({ type }) => action.items?.includes(type));
    return { type: 'remove', items: removed.map(({ id }) => id) };
  },
  expression: (vm, { component, action, items, source }) => {
    const expressions = vm.getExpressionsObj(component);
    // If the component has code but lacks this function, the call fails on purpose. If the call were skipped, the
    // patient's answers would be lost unnoticed.
    return expressions ? expressions[action.expression!]!(items, source) : items;
  },
};
