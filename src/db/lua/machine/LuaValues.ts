/*
 * Carries values across the border between JavaScript and a Lua stack, in both directions. Plain
 * data is copied, and tables are walked recursively. Functions and promises stay in JavaScript:
 * Lua gets only a number that finds them again, as a closure's upvalue or as a light userdata.
 * When a script calls such a closure, the arguments are read from the stack, the function runs,
 * and its result or its error goes back through the same push path.
 */
import { TextEncoding } from '../../../core/bytes/TextEncoding';
import { errorText } from '../../../core/errorText';
import { createTable } from '../../state/createTable';
import { BatchFunction, LuaBatch } from './LuaBatch';
import { type Address, GLOBALS, type LuaLibrary, LuaType, withBytes } from './LuaLibrary';

type HostFunction = (...values: never[]) => unknown;

/**
 * Lua 5.1 addresses a running closure's upvalues by indexes just below the globals' index, so the
 * first is one less.
 */
const FIRST_UPVALUE = GLOBALS - 1;
/** The number of stack slots for a table inside a table. */
const TABLE_SLOTS = 4;

const encoder = new TextEncoder();

/** Converts values between JavaScript and Lua. */
export class LuaValues {
    private readonly library: LuaLibrary;
    /**
     * Four bytes of Lua's memory where a text's length is written. Each read overwrites them, so
     * the length is fetched at once.
     */
    private readonly lengthAddress: Address;
    private readonly callHost: Address;
    /**
     * A function's id is its position here. Entries are never removed, because closures in Lua may
     * still hold the id.
     */
    private readonly functions: (HostFunction | BatchFunction)[] = [];
    /**
     * Gives a function that is pushed again its old id, so the list doesn't grow.
     */
    private readonly functionIds = new Map<HostFunction | BatchFunction, number>();
    private readonly promises = new Map<Address, Promise<unknown>>();
    private promiseCount = 0;

    constructor(library: LuaLibrary) {
        this.library = library;
        this.lengthAddress = library._malloc(4);
        this.callHost = library.addFunction((state) => this.runHostFunction(state), 'ii');
    }

    /**
     * Reads a value. Texts are returned as bytes, because only the caller knows their code page. Tables become objects
     * with text keys.
     */
    read(state: Address, index: number): unknown {
        return this.readValue(state, index, undefined);
    }

    readBytes(state: Address, index: number): Uint8Array<ArrayBuffer> {
        // Lua also accepts a number here, and turns the stack's own value into a text.
        const address = this.library._lua_tolstring(state, index, this.lengthAddress);
        const length = this.library.HEAP32[this.lengthAddress >> 2];
        // This copies the bytes, so they stay valid after Lua frees or moves its text.
        return this.library.HEAPU8.slice(address, address + length);
    }

    /** Puts a value on Lua's stack. Lists become tables that count from 0, as the companions' scripts expect. */
    push(state: Address, value: unknown): void {
        const { library } = this;
        switch (typeof value) {
            case 'boolean':
                library._lua_pushboolean(state, Number(value));
                break;
            case 'number':
                library._lua_pushnumber(state, value);
                break;
            case 'string':
                this.pushBytes(state, encoder.encode(value));
                break;
            case 'function':
                this.pushFunction(state, value as HostFunction);
                break;
            case 'object':
                this.pushObject(state, value);
                break;
            // Undefined ends up here, so a function without a result gives nil.
            default:
                library._lua_pushnil(state);
        }
    }

    /** Finds the promise that a script was given and has returned. This works once. */
    takePromise(state: Address, index: number): Promise<unknown> | undefined {
        if (this.library._lua_type(state, index) !== LuaType.LightUserdata) return undefined;
        const id = this.library._lua_touserdata(state, index);
        const promise = this.promises.get(id);
        this.promises.delete(id);
        return promise;
    }

    private readValue(state: Address, index: number, tables: Map<Address, object> | undefined): unknown {
        const { library } = this;
        switch (library._lua_type(state, index)) {
            case LuaType.Nil:
                return null;
            case LuaType.Boolean:
                return library._lua_toboolean(state, index) !== 0;
            case LuaType.Number:
                return library._lua_tonumber(state, index);
            case LuaType.String:
                return this.readBytes(state, index);
            case LuaType.Table:
                return this.readTable(state, index, tables ?? new Map());
            default:
                return undefined;
        }
    }

    private readTable(state: Address, index: number, tables: Map<Address, object>): object {
        const { library } = this;
        const address = library._lua_topointer(state, index);
        const known = tables.get(address);
        if (known) return known;
        const table = createTable<unknown>();
        // Registered before its fields are read, so a table that contains itself leads back to
        // this object instead of endless recursion.
        tables.set(address, table);
        // A negative index counts from the top, which moves as keys and values are pushed. With 5
        // values on the stack, -1 becomes 5.
        const position = index < 0 ? library._lua_gettop(state) + index + 1 : index;
        library._lua_checkstack(state, TABLE_SLOTS);
        library._lua_pushnil(state);
        while (library._lua_next(state, position)) {
            const keyType = library._lua_type(state, -2);
            // Entries with other kinds of keys, such as booleans or tables, are left out.
            if (keyType === LuaType.String || keyType === LuaType.Number) {
                // A number key is read as a number. Reading it as a text would change it on the
                // stack, and the next step of the traversal needs the original key.
                const key = this.readValue(state, -2, tables);
                const name = key instanceof Uint8Array ? TextEncoding.decode(key) : String(key);
                table[name] = this.readValue(state, -1, tables);
            }
            // Drops the value but keeps the key, from which the traversal continues.
            library._lua_settop(state, -2);
        }
        return table;
    }

    private pushBytes(state: Address, bytes: Uint8Array): void {
        withBytes(this.library, bytes, (address) => this.library._lua_pushlstring(state, address, bytes.length));
    }

    private pushObject(state: Address, value: object | null): void {
        const { library } = this;
        if (value === null) {
            library._lua_pushnil(state);
        } else if (value instanceof Uint8Array) {
            this.pushBytes(state, value);
        } else if (value instanceof BatchFunction) {
            this.pushFunction(state, value);
        } else if (value instanceof Promise) {
            // Ids start at 1, so none of them is a null pointer.
            const id = ++this.promiseCount;
            this.promises.set(id, value);
            library._lua_pushlightuserdata(state, id);
        } else {
            const isList = Array.isArray(value);
            library._lua_checkstack(state, TABLE_SLOTS);
            library._lua_createtable(state, 0, 0);
            for (const [key, field] of Object.entries(value)) {
                // Entries give a list's positions as texts, so they become numbers again: ['a',
                // 'b'] is stored under 0 and 1.
                this.push(state, isList ? Number(key) : key);
                this.push(state, field);
                library._lua_rawset(state, -3);
            }
        }
    }

    private pushFunction(state: Address, run: HostFunction | BatchFunction): void {
        const { functions, functionIds, library } = this;
        // Adding returns the new length, so the id is one less. The first function gets 0, which
        // `??` keeps.
        const id = functionIds.get(run) ?? functions.push(run) - 1;
        functionIds.set(run, id);
        library._lua_pushnumber(state, id);
        library._lua_pushcclosure(state, this.callHost, 1);
    }

    private callFunction(state: Address, run: HostFunction | BatchFunction): unknown {
        // A batch function gets the stack itself; its arguments aren't converted here.
        if (run instanceof BatchFunction) return run.run(new LuaBatch(this.library, state));
        const values = new Array<unknown>(this.library._lua_gettop(state));
        // Lua counts arguments from 1. Each is read on its own, so a table passed twice arrives as
        // two objects.
        for (let i = 0; i < values.length; i++) values[i] = this.readValue(state, i + 1, undefined);
        return run(...(values as never[]));
    }

    private runHostFunction(state: Address): number {
        const { library } = this;
        try {
            const run = this.functions[library._lua_tonumber(state, FIRST_UPVALUE)];
            this.push(state, this.callFunction(state, run));
            return 1;
        } catch (error) {
            // A number isn't an error. The interpreter throws it to jump to its own error handler.
            if (typeof error === 'number') throw error;
            // Puts the position of the script's call in front of the message; the two are then
            // joined into one text.
            library._luaL_where(state, 1);
            this.push(state, errorText(error));
            library._lua_concat(state, 2);
        }
        return library._lua_error(state);
    }
}
