/*
 * Lays out facts in a row with dots between them.
 */
import { HStackWithDividers } from '#/components/HStackWithDividers';
import { IconLabel, type IconLabelProps } from './IconLabel';

export type Fact = IconLabelProps & { key: string };

/** Facts in a row, with dots between them. */
export const DotList = ({ items }: { items: readonly (Fact | null | undefined | false)[] }) => (
  <HStackWithDividers dot="•">
    {items.map((item) => {
      // Lets callers write `condition && fact` without filtering first.
      if (!item) return null;
      // React needs `key` passed on its own, not within a spread.
      const { key, ...label } = item;
      return <IconLabel key={key} {...label} />;
    })}
  </HStackWithDividers>
);
