/*
 * Installs the English sign-in texts on import, after the configuration with the clinic's
 * replacements.
 */
import '../../config/complete';
import table from 'virtual:texts/signin-en';
import { installSignInTexts } from '../install-texts';

installSignInTexts(table);
