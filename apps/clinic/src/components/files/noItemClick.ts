/** Finds what stands in a document's cell but doesn't belong to it: a press there, or a drag from it, isn't the cell's. */
export const NO_ITEM_CLICK = '[data-no-item-click]';
/** Marks it. */
export const noItemClick = { dataSet: { noItemClick: true } };
