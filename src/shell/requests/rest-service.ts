export interface ListOptions {
  sort?: { field: string; order: 1 | -1 };
  paging?: { skip: number; limit: number };
  /** names of fields, separated by blanks */
  select?: string;
}

export type Filter = Record<string, unknown>;

/** One kind of record on the server. Failures reject with a `RequestError`. */
export interface RestService<Item = unknown> {
  add(item: Partial<Item>): Promise<Item>;
  getOne(id: string): Promise<Item>;
  getWhere(filter: Filter, options?: ListOptions): Promise<Item[]>;
  getAll(options?: ListOptions): Promise<Item[]>;
  updateOne(id: string, fields: Partial<Item>): Promise<Item>;
  /** answers the reply's text: the time of the change */
  deleteOne(id: string): Promise<string>;
  deleteAll(): Promise<string>;
}

/** Records that belong to a parent record, such as the notes of a condition. */
export interface ChildRestService<Item = unknown> {
  add(parentId: string, item: Partial<Item>): Promise<Item>;
  getOne(parentId: string, id: string): Promise<Item>;
  getWhere(parentId: string, filter: Filter, options?: ListOptions): Promise<Item[]>;
  getAll(parentId: string, options?: ListOptions): Promise<Item[]>;
  updateOne(parentId: string, id: string, fields: Partial<Item>): Promise<Item>;
  deleteOne(parentId: string, id: string): Promise<string>;
  deleteAll(parentId: string): Promise<string>;
}

/** Entity services by name. A feature types its own:
 *  `declare module '…/rest-service' { interface RestServices { condition: RestService<Condition> } }` */
export interface RestServices {
  /** id of whom of the family all of it is about */
  person: string;
  feedback: RestService<{ hash: string; text: string }>;
}
