type Method = (...args: never[]) => unknown;

/** Runs `follow` after every call of a method, also of one that somebody puts in its place later. */
export function followCalls<Name extends string, Owner extends Record<Name, Method>>(
    owner: Owner,
    name: Name,
    follow: (...args: Parameters<Owner[Name]>) => void,
): void {
    const wrap = (method: Method) =>
        function (this: unknown, ...args: Parameters<Owner[Name]>): unknown {
            const result = Reflect.apply(method, this, args);
            follow(...args);
            return result;
        };
    let followed = wrap(owner[name]);
    Object.defineProperty(owner, name, {
        configurable: true,
        enumerable: true,
        get: () => followed,
        set: (method: Method) => {
            followed = wrap(method);
        },
    });
}
