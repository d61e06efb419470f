import type { Lane, PlacedBlock } from '../pageLayout';

/** The blocks of a day that stand above each other; those that lie under others come first. */
export const groupByLane = (blocks: readonly PlacedBlock[]) => {
  const lanes = new Map<string, { lane: Lane; blocks: PlacedBlock[] }>();
  for (const block of blocks) {
    const { lane, isBehind } = block;
    const key = `${isBehind ? 'behind ' : ''}${lane.index}/${lane.count}`;
    const found = lanes.get(key);
    if (found) found.blocks.push(block);
    else lanes.set(key, { lane, blocks: [block] });
  }
  return [...lanes].map(([key, lane]) => ({ key, ...lane }));
};
