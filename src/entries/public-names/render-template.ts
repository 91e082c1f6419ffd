import { renderMarkup } from '../../widgets/server-markup/render-markup';
import { elementOf } from './script-screen';

/** `vemoraThread.renderTemplate`: the markup of a template of the page with the values of `data`. */
export const renderTemplate = (id: string, data: object): string => renderMarkup(elementOf(id)?.innerHTML ?? '', data);
