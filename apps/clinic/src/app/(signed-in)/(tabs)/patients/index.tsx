/** Beside the list there is nothing yet; on a phone the list itself stands here. */
export default () => null;
