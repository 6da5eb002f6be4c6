/** Tests and measurements use other folders, so that they don't replace the build of a running service. */
export const buildFolder = process.env.BUILD_FOLDER || 'dist'
