/*
 * Copies the German texts of a small page into `texts`, without renaming products.
 */
import '../../config/complete';
import table from 'virtual:texts/image-de';
import { installPageTexts } from '../install-texts';

installPageTexts(table);
