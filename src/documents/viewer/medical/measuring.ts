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

/** Results that the library calculates for a measurement. Each kind of measurement has only some of them. */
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

/** Returns the results to write beside a measurement, formatted for the user's language. The library itself writes
 *  English. */
function textLines({ cachedStats }: { cachedStats: Record<string, Result> }, target: string): string[] {
  const { length, unit = '', angle, area, areaUnit = '', mean, value, modalityUnit = '' } = cachedStats[target] ?? {};
  const line = (sign: string, number: unknown, ofUnit: string) =>
    typeof number === 'number' && Number.isFinite(number) ? [`${sign}${formatNumber(number)} ${ofUnit}`.trim()] : [];
  return [
    ...line('', length, unit),
    ...line('', angle, '°'),
    ...line('', area, areaUnit),
    // "Ø" is the sign for an average, so it needs no translation.
    ...line('Ø ', mean, modalityUnit),
    ...line('', value, modalityUnit),
  ];
}

const YELLOW = 'rgb(255, 221, 51)';

/** Registers the measuring tools. Call this before the first viewport is made, because the tools listen for new
 *  viewports. */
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

/** Measuring tools of one viewport. */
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

  /** Removes the measurement that is being drawn. Called when a second finger touches the picture, because the user
   *  then wants to zoom. */
  cancel(): void {
    const begun = cancelActiveManipulations(this.element);
    if (begun) annotation.state.removeAnnotation(begun);
  }

  dispose(): void {
    ToolGroupManager.destroyToolGroup(this.viewportId);
  }
}
