/*
 * Fills `texts` with the English table and sets the date formats on import.
 */
import '../../config/complete';
import table from 'virtual:texts/en';
import { installTexts } from '../install-texts';

installTexts(table);
