#include "tree_siblings.h"

#include "tree_node.h"

namespace toolkit {
namespace {

constexpr size_t BlockSize = 256;

}

TreeSiblings::TreeSiblings() = default;
TreeSiblings::~TreeSiblings() = default;
TreeSiblings::TreeSiblings(TreeSiblings &&) noexcept = default;
TreeSiblings &TreeSiblings::operator=(TreeSiblings &&) noexcept = default;

TreeNode *TreeSiblings::at(int place) const
{
    size_t rest = size_t(place);
    for (const Block &block : m_blocks) {
        if (rest < block.nodes.size())
            return block.nodes[rest].get();
        rest -= block.nodes.size();
    }
    return nullptr;
}

TreeNode *TreeSiblings::firstFrom(size_t block) const
{
    for (; block < m_blocks.size(); ++block) {
        if (!m_blocks[block].nodes.empty())
            return m_blocks[block].nodes.front().get();
    }
    return nullptr;
}

TreeNode *TreeSiblings::last() const
{
    for (size_t block = m_blocks.size(); block-- > 0;) {
        if (!m_blocks[block].nodes.empty())
            return m_blocks[block].nodes.back().get();
    }
    return nullptr;
}

TreeNode *TreeSiblings::after(const TreeNode &node) const
{
    const Block &block = m_blocks[node.m_block];
    return node.m_place + 1 < block.nodes.size() ? block.nodes[node.m_place + 1].get() : firstFrom(node.m_block + 1);
}

TreeNode *TreeSiblings::before(const TreeNode &node) const
{
    if (node.m_place > 0)
        return m_blocks[node.m_block].nodes[node.m_place - 1].get();
    for (size_t block = node.m_block; block-- > 0;) {
        if (!m_blocks[block].nodes.empty())
            return m_blocks[block].nodes.back().get();
    }
    return nullptr;
}

TreeNode *TreeSiblings::holderOf(int &number, int TreeCounts::*count) const
{
    for (const Block &block : m_blocks) {
        if (number >= block.counts.*count) {
            number -= block.counts.*count;
            continue;
        }
        for (size_t place = 0; place < block.nodes.size(); ++place) {
            if (number < block.nodeCounts[place].*count)
                return block.nodes[place].get();
            number -= block.nodeCounts[place].*count;
        }
    }
    return nullptr;
}

TreeCounts TreeSiblings::countsBefore(const TreeNode &node) const
{
    TreeCounts counts;
    for (size_t block = 0; block < node.m_block; ++block)
        counts += m_blocks[block].counts;
    for (size_t place = 0; place < node.m_place; ++place)
        counts += m_blocks[node.m_block].nodeCounts[place];
    return counts;
}

void TreeSiblings::append(std::unique_ptr<TreeNode> node)
{
    if (m_blocks.empty() || m_blocks.back().nodes.size() == BlockSize)
        m_blocks.emplace_back();
    Block &block = m_blocks.back();
    const TreeCounts counts = node->counts();
    node->m_block = unsigned(m_blocks.size() - 1);
    node->m_place = unsigned(block.nodes.size());
    block.nodes.push_back(std::move(node));
    block.nodeCounts.push_back(counts);
    block.counts += counts;
    m_counts += counts;
    ++m_size;
}

std::unique_ptr<TreeNode> TreeSiblings::take(TreeNode &node)
{
    Block &block = m_blocks[node.m_block];
    const TreeCounts counts = block.nodeCounts[node.m_place];
    std::unique_ptr<TreeNode> taken = std::move(block.nodes[node.m_place]);
    block.nodes.erase(block.nodes.begin() + node.m_place);
    block.nodeCounts.erase(block.nodeCounts.begin() + node.m_place);
    for (size_t place = node.m_place; place < block.nodes.size(); ++place)
        block.nodes[place]->m_place = unsigned(place);
    block.counts += -counts;
    m_counts += -counts;
    --m_size;
    return taken;
}

void TreeSiblings::countChanged(const TreeNode &node, const TreeCounts &difference)
{
    Block &block = m_blocks[node.m_block];
    block.nodeCounts[node.m_place] += difference;
    block.counts += difference;
    m_counts += difference;
}

std::vector<TreeNode *> TreeSiblings::toList() const
{
    std::vector<TreeNode *> nodes;
    nodes.reserve(size_t(m_size));
    for (const Block &block : m_blocks) {
        for (const std::unique_ptr<TreeNode> &node : block.nodes)
            nodes.push_back(node.get());
    }
    return nodes;
}

void TreeSiblings::reorder(const std::vector<TreeNode *> &nodes)
{
    for (Block &block : m_blocks) {
        for (std::unique_ptr<TreeNode> &node : block.nodes)
            node.release();
    }
    m_blocks.clear();
    m_size = 0;
    m_counts = {};
    for (TreeNode *node : nodes)
        append(std::unique_ptr<TreeNode>(node));
}

} // namespace toolkit
