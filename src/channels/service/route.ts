import type { Routes } from "@/channels/service/routes";
import type { Unread } from "@/toolkit/json";

export type Method = "GET" | "POST";

/** "/a/:b/c" as the type of all paths that it stands for. */
type Filled<Path extends string> = Path extends `${infer Start}:${infer Rest}`
  ? Rest extends `${string}/${infer End}`
    ? `${Start}${string}/${Filled<End>}`
    : `${Start}${string}`
  : Path;

type Requests = { [Name in keyof Routes as Filled<Name & string>]: Routes[Name] };
type Request<M extends Method, Path extends string> = Requests[`${M} ${Path}` & keyof Requests];

export type PathIn<M extends Method, Name> = Name extends `${M} ${infer Path}` ? Path : never;
export type PathOf<M extends Method> = PathIn<M, keyof Requests>;

export type ArgsOf<M extends Method, Path extends string> =
  Request<M, Path> extends { args: infer Args } ? Args : Record<string, never>;

/** What a route's reply has in its `data`; nothing to read where the code says all. */
export type DataIn<Route> = Route extends { data: infer Data } ? Data : object;

export type DataOf<M extends Method, Path extends string> = DataIn<Request<M, Path>>;

/** For readers that are no part of the call: the `data` of the reply to "GET /path". */
export type DataFrom<Name extends keyof Routes> = Unread<DataIn<Routes[Name]>>;

/** What stands beside the `data` of replies that have no code. */
export type BesideIn<Route> = Route extends { beside: infer Beside } ? Beside : object;

/** Never there: by it the compiler remembers whose `Data` a reply has. */
declare const brings: unique symbol;

/** A reply with `Data` in it, of which nothing is known until somebody reads it. */
export type Reply<Data> = Unread<{ code: number; msg: string; data: Data }> & {
  readonly [brings]?: Data;
};

export type ReplyOf<M extends Method, Path extends string> = Reply<DataOf<M, Path>> &
  Unread<BesideIn<Request<M, Path>>>;
