import type { ShellServices } from '../services';

/** Whose records are shown: the user's own until somebody of the family was chosen. */
export const personShown = ({
  activeProfileService,
  user,
}: Pick<ShellServices, 'activeProfileService' | 'user'>): string => String(activeProfileService.getId() ?? user.id);
