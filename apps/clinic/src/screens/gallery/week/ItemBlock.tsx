/*
 * Draws one block of the sample week grid: a coloured box with the item's title. Selection and
 * preview only add classes, so the box is otherwise the same in each state.
 */
import type { ConcreteTimeProps } from '#/components/calendar/weekView.types';
import { PlainText } from '#/components/plain/PlainText';
import { PlainView } from '#/components/plain/PlainView';
import { mergeClasses } from '#/utils/mergeClasses';
import type { Item } from './madeUpItems';

/**
 * Indexed by the item's look, so valid looks run from 0 to 3.
 */
const LOOKS = [
  'border-primary-500 bg-primary-100',
  'border-success-500 bg-success-100',
  'border-warning-500 bg-warning-100',
  'border-info-500 bg-info-100',
];

/**
 * A span without meta falls back to the first look and a placeholder title.
 */
export const ItemBlock = ({ timeSpan: { meta }, isPreview }: ConcreteTimeProps<Item>) => (
  <PlainView
    className={mergeClasses(
      'flex-1 rounded border-s-4 px-1',
      LOOKS[meta?.look ?? 0],
      meta?.isSelected && 'border-2 border-typography-900',
      isPreview && 'opacity-80',
    )}
  >
    <PlainText className="font-sans text-typography-900 text-xs">{meta?.title ?? 'جديد'}</PlainText>
  </PlainView>
);
