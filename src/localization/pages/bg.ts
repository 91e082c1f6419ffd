/*
 * Fills `texts` with the Bulgarian table on import, after the configuration that `installTexts`
 * reads.
 */
import '../../config/complete';
import table from 'virtual:texts/bg';
import { installTexts } from '../install-texts';

installTexts(table);
