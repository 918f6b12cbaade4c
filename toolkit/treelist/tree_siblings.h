#pragma once

#include <memory>
#include <vector>

namespace toolkit {

class TreeNode;

// How many nodes a node stands for: itself and those below it. Of these visible are those that no collapsed
// node hides.
struct TreeCounts
{
    int all = 0;
    int visible = 0;

    TreeCounts &operator+=(const TreeCounts &other)
    {
        all += other.all;
        visible += other.visible;
        return *this;
    }
    TreeCounts operator-() const { return {-all, -visible}; }
};

// The children of one node in their order, and how many nodes stand below each. They lie in blocks with sums of
// their own, so that finding the hundred-thousandth is no walk, and deleting one moves only its block.
class TreeSiblings
{
public:
    TreeSiblings();
    ~TreeSiblings();
    TreeSiblings(TreeSiblings &&) noexcept;
    TreeSiblings &operator=(TreeSiblings &&) noexcept;

    int size() const { return m_size; }
    const TreeCounts &counts() const { return m_counts; }

    TreeNode *at(int place) const;
    TreeNode *first() const { return firstFrom(0); }
    TreeNode *last() const;
    TreeNode *after(const TreeNode &node) const;
    TreeNode *before(const TreeNode &node) const;

    // The one that holds the node with this number, by either count; the number then counts from that one on.
    TreeNode *holderOf(int &number, int TreeCounts::*count) const;
    // Of all that stand before the node.
    TreeCounts countsBefore(const TreeNode &node) const;

    void append(std::unique_ptr<TreeNode> node);
    std::unique_ptr<TreeNode> take(TreeNode &node);
    void countChanged(const TreeNode &node, const TreeCounts &difference);

    std::vector<TreeNode *> toList() const;
    // The same nodes in another order.
    void reorder(const std::vector<TreeNode *> &nodes);

private:
    struct Block
    {
        std::vector<std::unique_ptr<TreeNode>> nodes;
        std::vector<TreeCounts> nodeCounts;
        TreeCounts counts;
    };
    TreeNode *firstFrom(size_t block) const;

    std::vector<Block> m_blocks; // emptied ones stay, so that no node's block number changes
    int m_size = 0;
    TreeCounts m_counts;
};

} // namespace toolkit
