/** Removes reactive proxies, which object databases can't store. */
export const toPlainData = <Data>(data: Data): Data => JSON.parse(JSON.stringify(data))
