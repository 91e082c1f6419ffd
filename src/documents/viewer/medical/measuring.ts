import {
  AngleTool,
  addTool,
  annotation,
  cancelActiveManipulations,
  EllipticalROITool,
  Enums,
  init,
  LengthTool,
  ProbeTool,
  RectangleROITool,
  ToolGroupManager,
} from '@cornerstonejs/tools';
import { formatNumber } from '../../../localization';
import type { Measure } from '../image-surface';

const tools = {
  measureLength: LengthTool,
  measureAngle: AngleTool,
  pixelProbe: ProbeTool,
  ellipticalRoi: EllipticalROITool,
  rectangleRoi: RectangleROITool,
} satisfies Record<Measure, unknown>;

const names = Object.values(tools).map(({ toolName }) => toolName);

/** What the library knows of a measure; each kind has some of it. */
interface Result {
  length?: number;
  unit?: string;
  angle?: number;
  area?: number;
  areaUnit?: string;
  mean?: number;
  value?: number;
  modalityUnit?: string;
}

/** The library writes English words and numbers. */
function textLines({ cachedStats }: { cachedStats: Record<string, Result> }, target: string): string[] {
  const { length, unit = '', angle, area, areaUnit = '', mean, value, modalityUnit = '' } = cachedStats[target] ?? {};
  const line = (sign: string, number: unknown, ofUnit: string) =>
    typeof number === 'number' && Number.isFinite(number) ? [`${sign}${formatNumber(number)} ${ofUnit}`.trim()] : [];
  return [
    ...line('', length, unit),
    ...line('', angle, '°'),
    ...line('', area, areaUnit),
    // The sign for an average needs no translation.
    ...line('Ø ', mean, modalityUnit),
    ...line('', value, modalityUnit),
  ];
}

const YELLOW = 'rgb(255, 221, 51)';

/** Before the first viewport is made: the tools listen for it. */
export function startMeasuring(): void {
  init();
  for (const tool of Object.values(tools)) addTool(tool);
  const { style } = annotation.config;
  const styles = style.getDefaultToolStyles();
  style.setDefaultToolStyles({
    ...styles,
    global: {
      ...styles.global,
      color: YELLOW,
      colorHighlighted: YELLOW,
      colorSelected: YELLOW,
      lineWidth: '2',
      textBoxColor: YELLOW,
      textBoxColorHighlighted: YELLOW,
      textBoxColorSelected: YELLOW,
      textBoxBackground: 'rgba(0, 0, 0, 0.65)',
      textBoxFontFamily: 'Inter Variable, sans-serif',
      textBoxFontSize: '16px',
    },
  });
}

/** The measures of one viewport. */
export class Measuring {
  readonly #group;

  constructor(
    private readonly viewportId: string,
    engineId: string,
    private readonly element: HTMLDivElement,
  ) {
    this.#group = ToolGroupManager.createToolGroup(viewportId)!;
    for (const name of names) {
      this.#group.addTool(name, { getTextLines: textLines });
      this.#group.setToolEnabled(name);
    }
    this.#group.addViewport(viewportId, engineId);
  }

  choose(measure: Measure | undefined): void {
    for (const name of names) this.#group.setToolEnabled(name);
    if (!measure) return;
    const bindings = [{ mouseButton: Enums.MouseBindings.Primary }];
    this.#group.setToolActive(tools[measure].toolName, { bindings });
  }

  /** The finger that began it was the first of two. */
  cancel(): void {
    const begun = cancelActiveManipulations(this.element);
    if (begun) annotation.state.removeAnnotation(begun);
  }

  dispose(): void {
    ToolGroupManager.destroyToolGroup(this.viewportId);
  }
}
