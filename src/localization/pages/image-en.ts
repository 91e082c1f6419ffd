/*
 * Copies the English texts of a small page into `texts`, exactly as the table has them.
 */
import '../../config/complete';
import table from 'virtual:texts/image-en';
import { installPageTexts } from '../install-texts';

installPageTexts(table);
