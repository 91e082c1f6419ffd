import type { InstalledProtocol, ProtocolComponent } from '../model/installed-protocol';
import type { Expressions, ProtocolLocals } from './component-code';
import { runExpression } from './run-code';

interface Sources {
  protocol: InstalledProtocol;
  locals: ProtocolLocals;
  getExpressionsObj(component: ProtocolComponent): Expressions | undefined;
}

/** Returns the value that a layout reads from `component` under `name`: fixed data, or the result of a selector or of a
 *  function in the component's code. With `isFunction`, returns that function itself. Returns undefined after an error,
 *  so that the rest of the screen still works. */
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
    return isFunction ? expressions[member].bind(expressions) : expressions[member]();
  } catch (error) {
    console.error(error);
    return undefined;
  }
}
