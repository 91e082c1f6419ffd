/*
 * Installs the German sign-in texts and decides whether dates begin with the month.
 */
import '../../config/complete';
import table from 'virtual:texts/signin-de';
import { installSignInTexts } from '../install-texts';

installSignInTexts(table);
