import type { Enum } from '@quorvelane/domain/enums';
import type { Ability } from '@quorvelane/domain/permissions';
import type { ComponentType, ReactElement } from 'react';

/** What decides whether a note concerns the reader. */
export type WhatsNewContext = {
  can: (ability: Ability) => boolean;
  /** The currencies that the clinic uses. */
  currencies: readonly string[];
};

/** A note on something that came to the application. */
export type WhatsNewItem = {
  tipType: Enum<'tip_type'>;
  header: string;
  description: string | ReactElement;
  Demonstration?: ComponentType;
  beta: boolean;
  /** Without one, the note is for everybody. */
  shouldRender?: (context: WhatsNewContext) => boolean;
};

/** A note that may be shown now, with what the reader has seen of it. */
export type WhatsNewEntry = { item: WhatsNewItem; tipId: string; isViewed: boolean; isIntrusive: boolean };
