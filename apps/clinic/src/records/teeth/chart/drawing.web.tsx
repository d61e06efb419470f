import type { MouseEvent, SyntheticEvent } from 'react';
import type { ToothId } from '../toothIds';
import type { DrawingProps, ToothGroupProps } from './drawing.types';
import { toothAt } from './toothAt';

// The browser's own elements: react-native-svg would take several times as long to make them.
export const Path = 'path';
export const SvgText = 'text';

const placeOf = ({ clientX, clientY, currentTarget }: MouseEvent<SVGSVGElement>) => {
  const { x, y } = new DOMPoint(clientX, clientY).matrixTransform(currentTarget.getScreenCTM()?.inverse());
  return [x, y] as const;
};

export function Drawing({ viewBox, className, toothIds, onPress, children }: DrawingProps) {
  const press = (event: SyntheticEvent, toothId = (event.target as SVGElement).closest('g')?.dataset.tooth) => {
    event.preventDefault();
    event.stopPropagation();
    if (toothId) onPress?.(toothId as ToothId);
  };
  return (
    <svg
      role={onPress ? 'group' : 'img'}
      aria-label="الأسنان"
      viewBox={viewBox}
      className={className}
      strokeLinecap="round"
      strokeLinejoin="round"
      // Two teeth in quick succession are no double tap.
      style={{ touchAction: 'manipulation', userSelect: 'none' }}
      // A screen reader presses a tooth itself, at no place.
      onClick={onPress && ((event) => press(event, event.detail ? toothAt(placeOf(event), toothIds) : undefined))}
      onKeyDown={onPress && ((event) => (event.key === ' ' || event.key === 'Enter') && press(event))}
    >
      {children}
    </svg>
  );
}

// A ring around a tooth would be a rectangle, and lie under its neighbours.
const CONTROL = 'cursor-pointer outline-none focus-visible:stroke-3 focus-visible:stroke-primary-600';

export const ToothGroup = ({ toothId, control, className, ...props }: ToothGroupProps) => {
  const { testID, ...spoken } = control ?? {};
  return (
    <g
      data-tooth={toothId}
      data-testid={testID}
      className={`${className} ${control ? CONTROL : ''}`}
      {...(spoken as object)}
      {...props}
    />
  );
};
