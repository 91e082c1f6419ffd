import type { MultilingualText } from '../requests/wire-types';

/** One value of a list that the server keeps. */
export interface PropertyTag {
  id: string | number;
  /** what is stored; without it the id is */
  tagValue?: string | number;
  name?: MultilingualText;
}

/** Where the lists come from. They belong to nobody, so no session is sent. */
interface TagSource {
  apiRoot: string;
  trackError(error: unknown): void;
}

/** Fetches lists of values by name. A list that can't be had is reported and empty. */
export class PropertyTagsClient {
  constructor(private readonly source: TagSource) {}

  getTags(name: string): Promise<PropertyTag[]> {
    return this.getTagsFromServer(`getAllPropertyTagsByName/${encodeURIComponent(name)}`);
  }

  getTagsByParentName(parentName: string): Promise<PropertyTag[]> {
    return this.getTagsFromServer(`getAllTagsByParentName?tagParentName=${encodeURIComponent(parentName)}`);
  }

  async getTagsFromServer(path: string): Promise<PropertyTag[]> {
    try {
      const response = await fetch(this.source.apiRoot + path);
      if (response.status !== 200) throw new Error(await response.text());
      return (await response.json()).propertyTags ?? [];
    } catch (error) {
      this.source.trackError(error);
      return [];
    }
  }
}
