/** An empty table. It inherits nothing, so that no name from a data file finds anything that wasn't loaded. */
export const createTable = <Row>(): Record<string, Row> => Object.create(null);
