/*
 * Installs the German table on import, and leaves in `lateTexts` what is needed to install the
 * whole table later.
 */
import '../../config/complete';
import table, { address } from 'virtual:texts/de';
import { installTexts } from '../install-texts';
import { lateTexts } from '../late-texts';

installTexts(table);
// The later table goes through `installTexts` too, so products are renamed in it as well.
Object.assign(lateTexts, { address, install: installTexts });
