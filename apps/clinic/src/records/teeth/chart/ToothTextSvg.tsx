import { isPrimaryToothId, type ToothId, type ToothNumberingSystem, toothNumberBySystem } from '../toothIds';
import { getPalmerText } from '../toothNumbers';
import { SvgText } from './drawing';
import { toothShapes } from './toothShapes';

type Props = { toothId: ToothId; numberingSystem?: ToothNumberingSystem; className?: string };

/** A tooth's number, beside the tooth in the chart. */
export function ToothTextSvg({ toothId, numberingSystem = 'iso_3950', className }: Props) {
  const [x, y] = toothShapes[toothId].numberAt;
  const fontSize = isPrimaryToothId(toothId) ? 8 : 10;
  return (
    <SvgText
      x={x}
      // SVG places text by its baseline; this centres the digits vertically.
      y={y + 0.36 * fontSize}
      fontSize={fontSize}
      textAnchor="middle"
      className={className}
      aria-hidden
    >
      {numberingSystem === 'palmer' ? getPalmerText(toothId) : toothNumberBySystem[numberingSystem][toothId]}
    </SvgText>
  );
}
