/** Empty for what the helpdesk sent as a time and is none. */
export const formatMoment = ({ format }: { format: (time: number) => string }, moment: string): string => {
  const time = Date.parse(moment);
  return Number.isNaN(time) ? '' : format(time);
};
