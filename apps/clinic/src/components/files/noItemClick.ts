/** Selects controls within a document's cell: the cell ignores presses on them, and drags that begin there. */
export const NO_ITEM_CLICK = '[data-no-item-click]';
/** Props that mark such a control. */
export const noItemClick = { dataSet: { noItemClick: true } };
