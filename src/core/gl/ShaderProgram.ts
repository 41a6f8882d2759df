/** A linked program with the locations of its active attributes and uniforms by name. */
export type ShaderProgram = WebGLProgram & {
    attribute: Record<string, number>;
    uniform: Record<string, WebGLUniformLocation | null>;
};
