import type { ShellServices } from '../services';

/** Returns the id of the person whose records are shown: the user, unless another family member was chosen. */
export const personShown = ({
  activeProfileService,
  user,
}: Pick<ShellServices, 'activeProfileService' | 'user'>): string => String(activeProfileService.getId() ?? user.id);
