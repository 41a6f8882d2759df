/** The page's only WebGL 2 context. The renderer sets it when it starts, so read it inside functions only. */
export const GraphicsDevice: { gl: WebGL2RenderingContext | undefined } = { gl: undefined };
