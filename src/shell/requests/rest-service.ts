export interface ListOptions {
  sort?: { field: string; order: 1 | -1 };
  paging?: { skip: number; limit: number };
  /** names of the fields to read, separated by spaces */
  select?: string;
}

export type Filter = Record<string, unknown>;

/** Operations for one kind of record on the server. They reject with a `RequestError`. */
export interface RestService<Item = unknown> {
  add(item: Partial<Item>): Promise<Item>;
  getOne(id: string): Promise<Item>;
  getWhere(filter: Filter, options?: ListOptions): Promise<Item[]>;
  getAll(options?: ListOptions): Promise<Item[]>;
  updateOne(id: string, fields: Partial<Item>): Promise<Item>;
  /** resolves with the text of the reply, which is the time of the deletion */
  deleteOne(id: string): Promise<string>;
  deleteAll(): Promise<string>;
}

/** Operations for records that belong to a parent record, such as the notes of a condition. */
export interface ChildRestService<Item = unknown> {
  add(parentId: string, item: Partial<Item>): Promise<Item>;
  getOne(parentId: string, id: string): Promise<Item>;
  getWhere(parentId: string, filter: Filter, options?: ListOptions): Promise<Item[]>;
  getAll(parentId: string, options?: ListOptions): Promise<Item[]>;
  updateOne(parentId: string, id: string, fields: Partial<Item>): Promise<Item>;
  deleteOne(parentId: string, id: string): Promise<string>;
  deleteAll(parentId: string): Promise<string>;
}

/** Entity services by name. Features add their own with `declare module`. */
export interface RestServices {
  /** id of the family member whose records these services read and change */
  person: string;
  feedback: RestService<{ hash: string; text: string }>;
}
