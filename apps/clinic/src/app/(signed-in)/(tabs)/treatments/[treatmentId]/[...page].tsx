/** The treatment's page draws what stands below it. */
export default () => null;
