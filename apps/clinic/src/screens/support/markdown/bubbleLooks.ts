/** Colours of markdown: the user's own messages stand on the clinic's colour, all others on grey. */
export const bubbleLooks = {
  mine: {
    ink: 'text-typography-0',
    link: 'text-typography-0',
    border: 'border-white/22',
    fill: 'bg-white/22',
  },
  theirs: {
    ink: 'text-typography-900',
    link: 'text-primary-600',
    border: 'border-outline-300',
    fill: 'bg-background-200',
  },
};

export type BubbleVariant = keyof typeof bubbleLooks;
