// Before a command that builds or checks: a fresh checkout has no packages yet.
import { installPackages } from './setup.mjs';

installPackages();
