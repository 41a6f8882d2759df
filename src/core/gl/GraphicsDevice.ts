/** The page's one WebGL 2 context. The renderer sets it as it starts; read it when it is needed, never before. */
export const GraphicsDevice: { gl: WebGL2RenderingContext | undefined } = { gl: undefined };
