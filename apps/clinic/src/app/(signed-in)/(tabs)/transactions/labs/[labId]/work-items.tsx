/** The account draws its tabs itself. */
export default () => null;
