import { Fragment, type ReactNode } from 'react';

type Props = {
  data: unknown[];
  renderItem: (row: { item: unknown; index: number }) => ReactNode;
  keyExtractor: (item: unknown) => string;
  ListEmptyComponent?: ReactNode;
  ListFooterComponent?: ReactNode;
};

/**
 * Tests have no room in which the list would draw its rows. This one draws them all:
 *
 *     vi.mock('@legendapp/list/react-native', () => import('../../../../test/legendList'));
 */
export const LegendList = ({ data, renderItem, keyExtractor, ListEmptyComponent, ListFooterComponent }: Props) => (
  <>
    {data.map((item, index) => (
      <Fragment key={keyExtractor(item)}>{renderItem({ item, index })}</Fragment>
    ))}
    {data.length === 0 && ListEmptyComponent}
    {ListFooterComponent}
  </>
);
