/** Creates an empty table. It inherits nothing, so that a name from a data file can't find anything else in it. */
export const createTable = <Row>(): Record<string, Row> => Object.create(null);
