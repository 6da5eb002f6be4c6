/** Without what makes it reactive: a browser stores only plain data. */
export const toPlainData = <Data>(data: Data): Data => JSON.parse(JSON.stringify(data))
