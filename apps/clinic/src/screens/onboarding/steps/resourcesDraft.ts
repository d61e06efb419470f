/** What this step has stored of an entry. */
type Stored = { id: string; name: string; hex_color: string };

export type ChairEntry = { id: string; name: string; hex_color: string };
export type CategoryEntry = ChairEntry & { selected: boolean };

/** The lists of the resources step as their owner left them. */
export type ResourcesDraft = {
  chairs: readonly ChairEntry[];
  categories: readonly CategoryEntry[];
  /** What the step has stored so far, by the ids of its entries. */
  stored: Readonly<Record<string, Stored>>;
};

/** By clinic. The set-up flow keeps it as long as it lives, so that going back brings nothing back that was removed. */
export type ResourcesDrafts = Map<string, ResourcesDraft>;
