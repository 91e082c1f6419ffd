import type { SectionModule } from '../navigation/module-service';
import { defineView } from '../navigation/view-service';
import type { ShellServices } from '../services';

/** What a section shows until its feature is there. */
export interface SectionPlaceholder {
  /** path of a 24 by 24 icon */
  icon: string;
  title: string;
  /** one kind sentence that promises no date */
  text: string;
  /** ways that are open already */
  links?: PlaceholderLink[];
}

interface PlaceholderLink {
  text: string;
  open(): void;
}

/** Runs a section that has nothing but its placeholder. */
export function placeholderModule(
  { viewService }: Pick<ShellServices, 'viewService'>,
  section: string,
  placeholder: SectionPlaceholder,
): SectionModule {
  const view = defineView({
    viewId: section,
    elementId: `#tabstrip-${section}`,
    screen: () => import('./SectionPlaceholder.vue'),
    isPersistent: true,
    hasTabStrip: true,
  });
  viewService.registerViews([view]);
  return {
    prepareDefaultView(done) {
      viewService.navigateToView(view, placeholder);
      done();
    },
  };
}
