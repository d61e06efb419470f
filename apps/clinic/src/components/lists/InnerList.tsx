/*
 * Limits the height of a list and makes it a tab stop with a name. The caller's props are spread
 * first, so the role, label and style set here win.
 */
import type { LegendListProps } from '@legendapp/list/react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { LegendList } from './LegendList';

type Props<Row> = LegendListProps<Row> & { label: string; maxHeight: number; className?: string };

/** A long list that scrolls within its page, by the keyboard, too. */
export const InnerList = <Row,>({ label, maxHeight, className, ...list }: Props<Row>) => (
  <LegendList
    {...(list as LegendListProps<Row>)}
    tabIndex={0}
    role="list"
    aria-label={label}
    nestedScrollEnabled
    className={mergeClasses('web:focus-visible:-outline-offset-2', className)}
    style={{ maxHeight }}
  />
);
