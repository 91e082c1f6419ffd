/*
 * Copies the Bulgarian texts of a small page into `texts`, without setting date formats.
 */
import '../../config/complete';
import table from 'virtual:texts/image-bg';
import { installPageTexts } from '../install-texts';

installPageTexts(table);
