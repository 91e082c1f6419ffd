// Installs missing packages before a command that builds or checks something.
import { installPackages } from './setup.mjs';

installPackages();
