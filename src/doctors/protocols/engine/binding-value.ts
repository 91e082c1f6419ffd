import type { InstalledProtocol, ProtocolComponent } from '../model/installed-protocol';
import type { Expressions, ProtocolLocals } from './component-code';
import { runExpression } from './run-code';

interface Sources {
  protocol: InstalledProtocol;
  locals: ProtocolLocals;
  getExpressionsObj(component: ProtocolComponent): Expressions | undefined;
}

/** Returns the value that the layout of a protocol uses at the place `name` of `component`. The component's binding for
 *  this place contains either the value itself or a selector that computes it from the protocol's records. If it
 *  contains neither, a function of the component's code returns the value. */
export function bindingValue(
  sources: Sources,
  component: ProtocolComponent,
  name: string,
  isFunction = false,
): unknown {
  const binding = component.meta?.bindings?.find(({ type }) => type === name);
  if (binding?.data) return binding.data;
  try {
    if (binding?.selector) {
      const { clientItems, serverItems, patientClientItems, patientServerItems } = sources.protocol;
      const records = { clientItems, serverItems, patientClientItems, patientServerItems };
      return runExpression(binding.selector, { ...records, locals: sources.locals });
    }
    const member = binding ? binding.expression : name;
    const expressions = sources.getExpressionsObj(component);
    if (!member || !expressions?.[member]) return undefined;
    // With `isFunction`, the value is the function itself, and the layout calls it.
    return isFunction ? expressions[member].bind(expressions) : expressions[member]();
  } catch (error) {
    // The rest of the screen still works without this value.
    console.error(error);
    return undefined;
  }
}
