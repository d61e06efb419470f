/** The patient's page draws its tabs itself. */
export default () => null;
