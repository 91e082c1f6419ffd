/*
 * Completes the page's global settings as soon as it is imported.
 */
import { completeConfiguration } from '.';

completeConfiguration();
