import '../../config/complete';
import table from 'virtual:texts/de';
import { installTexts } from '../install-texts';

installTexts(table);
