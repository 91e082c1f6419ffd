import { texts } from '../../localization';
import type { Measure } from './image-surface';

/** Names of the tools, as used by scripts and in the page's markup. */
export type ViewerAction =
  'wwwc' | 'invert' | 'zoom' | 'pan' | 'stackScroll' | 'playClip' | 'stopClip' | 'chooseLayout' | Measure;

export interface ViewerTool {
  action: ViewerAction;
  label(): string;
  /** true for a tool that stays selected after a press, and then decides what a drag does */
  isToggle?: boolean;
  /** true for a tool that is useful only for groups of several slices */
  isPlayTool?: boolean;
  /** true for a tool that moves through the slices; it can be used only after the service has unpacked all of them */
  needsAll?: boolean;
  /** true for a tool that the page's style sheet hides; a clinic's edition for doctors can show it */
  isHidden?: boolean;
  /** SVG path of the icon, 24 by 24 */
  sign: string;
}

export const viewerTools: ViewerTool[] = [
  {
    action: 'wwwc',
    label: () => texts.viewerBrightness,
    isToggle: true,
    sign: 'M12 8a4 4 0 1 0 0 8a4 4 0 1 0 0-8M12 2.5v2M12 19.5v2M2.5 12h2M19.5 12h2M5.3 5.3l1.4 1.4M17.3 17.3l1.4 1.4M5.3 18.7l1.4-1.4M17.3 6.7l1.4-1.4',
  },
  {
    action: 'invert',
    label: () => texts.viewerInvert,
    sign: 'M12 3.5a8.5 8.5 0 1 0 0 17a8.5 8.5 0 1 0 0-17v17M12 7.5h6.5M12 12h8M12 16.5h6.5',
  },
  {
    action: 'zoom',
    label: () => texts.viewerZoom,
    isToggle: true,
    sign: 'M10.5 4a6.5 6.5 0 1 0 0 13a6.5 6.5 0 1 0 0-13M15.3 15.3l5 5M7.5 10.5h6M10.5 7.5v6',
  },
  {
    action: 'pan',
    label: () => texts.viewerMove,
    isToggle: true,
    sign: 'M12 3.5v17M3.5 12h17M9.5 6 12 3.5 14.5 6M9.5 18l2.5 2.5 2.5-2.5M6 9.5 3.5 12 6 14.5M18 9.5l2.5 2.5-2.5 2.5',
  },
  {
    action: 'stackScroll',
    label: () => texts.viewerScroll,
    isToggle: true,
    isPlayTool: true,
    needsAll: true,
    sign: 'M12 3.5 20.5 8 12 12.5 3.5 8zM3.5 12l8.5 4.5 8.5-4.5M3.5 16l8.5 4.5 8.5-4.5',
  },
  {
    action: 'measureLength',
    label: () => texts.viewerLength,
    isToggle: true,
    isHidden: true,
    sign: 'M4 20 20 4M3 16l5 5M16 3l5 5M9.5 12.5l2 2M12.5 9.5l2 2',
  },
  {
    action: 'measureAngle',
    label: () => texts.viewerAngle,
    isToggle: true,
    isHidden: true,
    sign: 'M18 5 5 19h15M11 12.5a8 8 0 0 1 2.5 6.5',
  },
  {
    action: 'pixelProbe',
    label: () => texts.viewerValue,
    isToggle: true,
    isHidden: true,
    sign: 'M12 3v6M12 15v6M3 12h6M15 12h6M12 11.9v.2',
  },
  {
    action: 'ellipticalRoi',
    label: () => texts.viewerEllipse,
    isToggle: true,
    isHidden: true,
    sign: 'M12 6a8.5 6 0 1 0 0 12a8.5 6 0 1 0 0-12',
  },
  {
    action: 'rectangleRoi',
    label: () => texts.viewerRectangle,
    isToggle: true,
    isHidden: true,
    sign: 'M4 6.5h16v11h-16z',
  },
  {
    action: 'playClip',
    label: () => texts.viewerPlay,
    isPlayTool: true,
    needsAll: true,
    sign: 'M7.5 4.5v15l12-7.5z',
  },
  { action: 'stopClip', label: () => texts.viewerStop, isPlayTool: true, sign: 'M6 6h12v12h-12z' },
  {
    action: 'chooseLayout',
    label: () => texts.viewerLayout,
    sign: 'M4 5h16v14h-16zM12 5v14M4 12h16',
  },
];
