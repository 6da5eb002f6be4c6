/** Tests and measurements have a build of their own: emptying this one would disturb whoever uses it. */
export const buildFolder = process.env.BUILD_FOLDER || 'dist'
