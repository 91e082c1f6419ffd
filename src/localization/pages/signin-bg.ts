/*
 * Installs the Bulgarian sign-in texts, then applies the clinic's replacements of words.
 */
import '../../config/complete';
import table from 'virtual:texts/signin-bg';
import { installSignInTexts } from '../install-texts';

installSignInTexts(table);
