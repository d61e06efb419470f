import { type ComponentType, Fragment, type ReactNode } from 'react';

type Props = {
  data: unknown[];
  renderItem: (row: { item: unknown; index: number }) => ReactNode;
  keyExtractor: (item: unknown) => string;
  ListHeaderComponent?: ReactNode;
  ListEmptyComponent?: ReactNode;
  ListFooterComponent?: ReactNode | ComponentType;
};

/**
 * jsdom has no layout, so the real list would draw no rows. This one draws them all:
 *
 *     vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
 */
export const LegendList = ({
  data,
  renderItem,
  keyExtractor,
  ListHeaderComponent,
  ListEmptyComponent,
  ListFooterComponent: Footer,
}: Props) => (
  <>
    {ListHeaderComponent}
    {data.map((item, index) => (
      <Fragment key={keyExtractor(item)}>{renderItem({ item, index })}</Fragment>
    ))}
    {data.length === 0 && ListEmptyComponent}
    {typeof Footer === 'function' ? <Footer /> : Footer}
  </>
);
